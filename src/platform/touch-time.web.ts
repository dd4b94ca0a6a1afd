// Uses the event's own time, since a busy page gets touch events late.
export const touchTime = () => window.event?.timeStamp ?? performance.now();
