import { ForNowRow } from '@/src/player/ForNowRow';

export const ListenSide = () => <ForNowRow />;
