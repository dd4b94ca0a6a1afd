/** Turns on a sleeping device in the home network. */
export type WakeOnLan = {
  /** `broadcast` is the address that reaches the whole network. False if the call couldn't be sent. */
  wake(mac: string, broadcast: string): Promise<boolean>;
};
