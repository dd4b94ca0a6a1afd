/** On the phone the code of all screens is there from the start. */
export const bringScreens = () => () => {};
