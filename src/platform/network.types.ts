export type NetworkState = {
  /** On Wi-Fi or a cable, where a large download is free. */
  wifi: boolean;
  /** Null if unknown. */
  connected: boolean | null;
};

export type Network = {
  now(): Promise<NetworkState>;
  /** Notifies each change. Returns a function that stops this. */
  watch(notify: (state: NetworkState) => void): () => void;
};
