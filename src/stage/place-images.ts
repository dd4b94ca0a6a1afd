import type { ImageSource } from 'expo-image';
import type { SceneId } from '@/core/document/terms';
import { KEYFRAMES, type Keyframe } from '@/core/stage/scenes';

type Hours = Record<Keyframe, ImageSource>;

/** Far from the Earth the light is the same all day. */
const allDay = (picture: ImageSource) =>
  Object.fromEntries(KEYFRAMES.map((keyframe) => [keyframe, picture])) as Hours;

/** The background pictures: each place in the light of each prayer time, 16:9. */
export const PLACE_IMAGES: Record<SceneId, Hours> = {
  'coast-domes': {
    fajr: require('@/src/assets/scenes/coast-domes-fajr.jpg'),
    sunrise: require('@/src/assets/scenes/coast-domes-sunrise.jpg'),
    day: require('@/src/assets/scenes/coast-domes-day.jpg'),
    dhuhr: require('@/src/assets/scenes/coast-domes-dhuhr.jpg'),
    asr: require('@/src/assets/scenes/coast-domes-asr.jpg'),
    maghrib: require('@/src/assets/scenes/coast-domes-maghrib.jpg'),
    isha: require('@/src/assets/scenes/coast-domes-isha.jpg'),
    qiyam: require('@/src/assets/scenes/coast-domes-qiyam.jpg'),
  },
  'lake-mosque': {
    fajr: require('@/src/assets/scenes/lake-mosque-fajr.jpg'),
    sunrise: require('@/src/assets/scenes/lake-mosque-sunrise.jpg'),
    day: require('@/src/assets/scenes/lake-mosque-day.jpg'),
    dhuhr: require('@/src/assets/scenes/lake-mosque-dhuhr.jpg'),
    asr: require('@/src/assets/scenes/lake-mosque-asr.jpg'),
    maghrib: require('@/src/assets/scenes/lake-mosque-maghrib.jpg'),
    isha: require('@/src/assets/scenes/lake-mosque-isha.jpg'),
    qiyam: require('@/src/assets/scenes/lake-mosque-qiyam.jpg'),
  },
  'misty-valley': {
    fajr: require('@/src/assets/scenes/misty-valley-fajr.jpg'),
    sunrise: require('@/src/assets/scenes/misty-valley-sunrise.jpg'),
    day: require('@/src/assets/scenes/misty-valley-day.jpg'),
    dhuhr: require('@/src/assets/scenes/misty-valley-dhuhr.jpg'),
    asr: require('@/src/assets/scenes/misty-valley-asr.jpg'),
    maghrib: require('@/src/assets/scenes/misty-valley-maghrib.jpg'),
    isha: require('@/src/assets/scenes/misty-valley-isha.jpg'),
    qiyam: require('@/src/assets/scenes/misty-valley-qiyam.jpg'),
  },
  'black-hole': allDay(require('@/src/assets/scenes/black-hole.jpg')),
  'earth-dawn': allDay(require('@/src/assets/scenes/earth-dawn.jpg')),
  'mars-sunset': allDay(require('@/src/assets/scenes/mars-sunset.jpg')),
  'milky-way': allDay(require('@/src/assets/scenes/milky-way.jpg')),
  nebula: allDay(require('@/src/assets/scenes/nebula.jpg')),
  'orion-eso': allDay(require('@/src/assets/scenes/orion-eso.jpg')),
  'orion-nebula': allDay(require('@/src/assets/scenes/orion-nebula.jpg')),
  'ring-galaxy': allDay(require('@/src/assets/scenes/ring-galaxy.jpg')),
  'solar-eclipse': allDay(require('@/src/assets/scenes/solar-eclipse.jpg')),
  'spiral-galaxy': allDay(require('@/src/assets/scenes/spiral-galaxy.jpg')),
};

/** The part of each that a phone held upright shows, drawn sharper. */
export const UPRIGHT_IMAGES: Record<SceneId, Hours> = {
  'coast-domes': {
    fajr: require('@/src/assets/scenes/upright/coast-domes-fajr.jpg'),
    sunrise: require('@/src/assets/scenes/upright/coast-domes-sunrise.jpg'),
    day: require('@/src/assets/scenes/upright/coast-domes-day.jpg'),
    dhuhr: require('@/src/assets/scenes/upright/coast-domes-dhuhr.jpg'),
    asr: require('@/src/assets/scenes/upright/coast-domes-asr.jpg'),
    maghrib: require('@/src/assets/scenes/upright/coast-domes-maghrib.jpg'),
    isha: require('@/src/assets/scenes/upright/coast-domes-isha.jpg'),
    qiyam: require('@/src/assets/scenes/upright/coast-domes-qiyam.jpg'),
  },
  'lake-mosque': {
    fajr: require('@/src/assets/scenes/upright/lake-mosque-fajr.jpg'),
    sunrise: require('@/src/assets/scenes/upright/lake-mosque-sunrise.jpg'),
    day: require('@/src/assets/scenes/upright/lake-mosque-day.jpg'),
    dhuhr: require('@/src/assets/scenes/upright/lake-mosque-dhuhr.jpg'),
    asr: require('@/src/assets/scenes/upright/lake-mosque-asr.jpg'),
    maghrib: require('@/src/assets/scenes/upright/lake-mosque-maghrib.jpg'),
    isha: require('@/src/assets/scenes/upright/lake-mosque-isha.jpg'),
    qiyam: require('@/src/assets/scenes/upright/lake-mosque-qiyam.jpg'),
  },
  'misty-valley': {
    fajr: require('@/src/assets/scenes/upright/misty-valley-fajr.jpg'),
    sunrise: require('@/src/assets/scenes/upright/misty-valley-sunrise.jpg'),
    day: require('@/src/assets/scenes/upright/misty-valley-day.jpg'),
    dhuhr: require('@/src/assets/scenes/upright/misty-valley-dhuhr.jpg'),
    asr: require('@/src/assets/scenes/upright/misty-valley-asr.jpg'),
    maghrib: require('@/src/assets/scenes/upright/misty-valley-maghrib.jpg'),
    isha: require('@/src/assets/scenes/upright/misty-valley-isha.jpg'),
    qiyam: require('@/src/assets/scenes/upright/misty-valley-qiyam.jpg'),
  },
  'black-hole': allDay(require('@/src/assets/scenes/upright/black-hole.jpg')),
  'earth-dawn': allDay(require('@/src/assets/scenes/upright/earth-dawn.jpg')),
  'mars-sunset': allDay(require('@/src/assets/scenes/upright/mars-sunset.jpg')),
  'milky-way': allDay(require('@/src/assets/scenes/upright/milky-way.jpg')),
  nebula: allDay(require('@/src/assets/scenes/upright/nebula.jpg')),
  'orion-eso': allDay(require('@/src/assets/scenes/upright/orion-eso.jpg')),
  'orion-nebula': allDay(require('@/src/assets/scenes/upright/orion-nebula.jpg')),
  'ring-galaxy': allDay(require('@/src/assets/scenes/upright/ring-galaxy.jpg')),
  'solar-eclipse': allDay(require('@/src/assets/scenes/upright/solar-eclipse.jpg')),
  'spiral-galaxy': allDay(require('@/src/assets/scenes/upright/spiral-galaxy.jpg')),
};
