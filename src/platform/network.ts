import * as Phone from 'expo-network';
import type { Network, NetworkState } from './network.types';

export const network = {
  now: () => Phone.getNetworkStateAsync().then(read, () => ({ wifi: false, connected: null })),
  watch: (notify) => {
    const changes = Phone.addNetworkStateListener((state) => notify(read(state)));
    return () => changes.remove();
  },
} satisfies Network;

function read({ type, isConnected }: Phone.NetworkState): NetworkState {
  const wifi = type === Phone.NetworkStateType.WIFI || type === Phone.NetworkStateType.ETHERNET;
  return { wifi, connected: type === Phone.NetworkStateType.NONE ? false : (isConnected ?? null) };
}
