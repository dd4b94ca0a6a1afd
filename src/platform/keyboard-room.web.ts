/** Not needed: a browser brings the field that is typed into in sight. */
export const useKeyboardRoom = () => 0;
