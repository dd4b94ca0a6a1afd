/** The time of the current touch event, in ms. */
export const touchTime = () => {
  'worklet';
  return Date.now();
};
