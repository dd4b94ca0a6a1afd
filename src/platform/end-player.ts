import type { AudioPlayer } from 'expo-audio';

/** Ends a sound at once. The library's `remove` alone only forgets the player, which plays on. */
export function endPlayer(player: AudioPlayer) {
  player.pause(); // gives the audio focus back
  player.remove();
  player.release(); // without this the phone keeps it until it is collected as garbage
}
