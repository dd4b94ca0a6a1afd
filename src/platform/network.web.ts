import type { Network, NetworkState } from './network.types';

export const network = {
  now: async () => read(),
  watch: (notify) => {
    const told = () => notify(read());
    window.addEventListener('online', told);
    window.addEventListener('offline', told);
    connection()?.addEventListener?.('change', told);
    return () => {
      window.removeEventListener('online', told);
      window.removeEventListener('offline', told);
      connection()?.removeEventListener?.('change', told);
    };
  },
} satisfies Network;

// Only a phone's browser knows its type of connection. Other computers use a cable or Wi-Fi.
const connection = () => (navigator as { connection?: Partial<EventTarget> & { type?: string } }).connection;

function read(): NetworkState {
  return { wifi: navigator.onLine && connection()?.type !== 'cellular', connected: navigator.onLine };
}
