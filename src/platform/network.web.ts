import type { Network, NetworkState } from './network.types';

export const network = {
  now: async () => read(),
  watch: (tell) => {
    const told = () => tell(read());
    window.addEventListener('online', told);
    window.addEventListener('offline', told);
    return () => {
      window.removeEventListener('online', told);
      window.removeEventListener('offline', told);
    };
  },
} satisfies Network;

// Only a phone's browser tells the kind of its connection; elsewhere it is a cable or Wi-Fi.
function read(): NetworkState {
  const { connection } = navigator as { connection?: { type?: string } };
  return { wifi: navigator.onLine && connection?.type !== 'cellular', connected: navigator.onLine };
}
