import { bottomRoom, CAPSULE_HEIGHT, CAPSULE_TAB_HEIGHT, capsuleTabWidth, PLACES } from '@/core/shell/tabs';

// The room that the capsule takes without a mini player.

export const HOME_FOOT = bottomRoom(false, 'home');
/** What a list keeps free above it. */
export const CAPSULE_SPACE = bottomRoom(false, 'list');

export const capsuleWidth = (width: number, count: number = PLACES.length) =>
  capsuleTabWidth(width, count) * count + CAPSULE_HEIGHT - CAPSULE_TAB_HEIGHT;
