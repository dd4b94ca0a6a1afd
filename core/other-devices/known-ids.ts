import { reciters } from '@/core/content/list';
import { currentPackId } from '@/core/content/packs';
import { SCENE_IDS, type SceneId } from '@/core/document/terms';

// Whether something from outside is the id of a thing that the app knows.

export const isPlaceId = (value: unknown): value is SceneId => SCENE_IDS.some((id) => id === value);

export const isReciter = (value: unknown): value is string =>
  typeof value === 'string' && reciters().some(({ id }) => id === currentPackId(value));
