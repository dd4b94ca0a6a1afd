export type NetworkState = {
  /** On Wi-Fi or by cable, where a large download costs nothing. */
  wifi: boolean;
  /** Null where the phone can't tell. */
  connected: boolean | null;
};

export type Network = {
  now(): Promise<NetworkState>;
  /** Tells each change until the returned function is called. */
  watch(notify: (state: NetworkState) => void): () => void;
};
