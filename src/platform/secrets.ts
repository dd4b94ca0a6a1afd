import * as store from 'expo-secure-store';
import type { Secrets } from './secrets.types';

const kept = () => true;
const refused = () => false;

export const secrets = {
  open: async () => {},
  get: (name) => store.getItem(name),
  set: (name, secret) => store.setItemAsync(name, secret).then(kept, refused),
  remove: (name) => store.deleteItemAsync(name).then(kept, refused),
} satisfies Secrets;
