import type { ReloadAfter } from './reload.types';

export const reloadAfter: ReloadAfter = () => false; // the installed app has all its code
