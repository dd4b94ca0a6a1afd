import { expect, test } from 'vitest';
import { fakeAudio } from '@/core/player/fake-audio';
import type { MediaEvents } from '@/src/platform/media.types';
import { platformMediaPlayer } from './platform-media-player';

function start() {
  const stage = fakeAudio(() => 0);
  const did: string[] = [];
  const moves: string[] = [];
  let phone: MediaEvents = { ready() {}, ended() {}, failed() {}, sounds() {} };
  let arrive = () => {};
  const note = (what: string) => () => void did.push(what);
  const port = platformMediaPlayer(
    (events) => {
      phone = events;
      return {
        load: (address) => did.push(`load ${address}`),
        play: note('play'),
        pause: note('pause'),
        seek: (ms) => {
          did.push(`seek ${ms}`);
          return new Promise((done) => {
            arrive = () => done();
          });
        },
        setRate: (rate) => did.push(`rate ${rate}`),
        unload: note('unload'),
        positionMs: () => 7,
        release: note('release'),
      };
    },
    stage.timers,
    (move) => moves.push(move),
  );
  const load = () => port.load('a/b/1.mp3', { onEnded: note('ended'), onError: (why) => did.push(why) });
  return { ...stage, port, did, moves, load, phone: () => phone, arrive: () => arrive() };
}

test('the speed waits until the sound is ready; the last place counts, and holds until it is reached', async () => {
  const { port, did, load, phone, arrive } = start();
  load();
  port.setRate(1.25);
  port.seek(5000);
  port.seek(90_000);
  port.play();
  expect(port.position()).toBeNull();
  phone().ready(120_000);
  expect(did).toEqual(['load a/b/1.mp3', 'seek 5000', 'seek 90000', 'play', 'rate 1.25']);
  expect(port.position()).toBe(90_000);
  arrive();
  await Promise.resolve();
  expect(port.position()).toBe(7);
  port.stop();
  phone().ended();
  expect(did.at(-1)).toBe('unload');
});

test('what the system does to the sound is reported once, and a start that the user didn’t want is undone', () => {
  const { port, did, moves, load, phone, advance } = start();
  load();
  phone().ready(1000);
  port.play();
  phone().sounds(true);
  phone().sounds(false);
  advance(500);
  phone().sounds(true); // a hitch
  phone().sounds(false);
  advance(600);
  phone().sounds(false);
  advance(600);
  expect(moves).toEqual(['pause']);

  port.pause();
  did.length = 0;
  phone().sounds(true);
  expect(moves).toEqual(['pause', 'resume']);
  expect(did).toEqual(['pause']);
  port.play();
  phone().ended();
  phone().sounds(false);
  advance(5000);
  expect(moves).toHaveLength(2);
});
