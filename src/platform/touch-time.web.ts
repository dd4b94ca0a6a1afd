// A busy page hears of touches late and several at once, but each carries its own time.
export const touchTime = () => window.event?.timeStamp ?? performance.now();
