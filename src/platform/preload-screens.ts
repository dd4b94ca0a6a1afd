/** Not needed: on the phone the code of all screens is inside the app. */
export const preloadScreens = () => () => {};
