/** Turns on a device of the home that sleeps. */
export type WakeOnLan = {
  /** `mac` is its hardware address, `broadcast` reaches its whole network. Whether the call could be sent. */
  wake(mac: string, broadcast: string): Promise<boolean>;
};
