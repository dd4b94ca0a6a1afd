/** When the touch that is being told of happened, in ms. */
export const touchTime = () => {
  'worklet';
  return Date.now();
};
