import {
  ADHAN_RECORDINGS,
  type AdhanRecording,
  type RecordingKind,
  recording,
} from '@/core/adhan/recordings';
import type { AdhanStyle } from '@/core/document/terms';

/** The recordings of each style. A missing one is replaced by a recording of the phone. */
export const ADHAN_STYLE_RECORDINGS: Record<AdhanStyle, Partial<Record<RecordingKind, AdhanRecording>>> = {
  makkah: {},
  madinah: {
    standard: recording(
      'audio/adhan-madinah.mp3',
      'standard',
      [
        1050, 18210, 20440, 35110, 38430, 50710, 53090, 70260, 72290, 84560, 86610, 104070, 107680, 117200,
        119130, 132240, 134340, 143650, 145940, 159280, 161380, 175750, 177070, 186500,
      ],
    ),
  },
  egyptian: {
    standard: recording(
      'audio/adhan-egyptian.mp3',
      'standard',
      [
        1090, 4450, 6210, 15300, 17130, 24950, 26680, 34880, 36700, 44650, 46740, 55530, 57490, 63970, 66200,
        75950, 77980, 85260, 87050, 96740, 98560, 107370, 108640, 117040,
      ],
    ),
    fajr: recording(
      'audio/adhan-egyptian-fajr.mp3',
      'fajr',
      [
        2460, 14020, 15520, 27890, 31170, 40910, 43420, 57470, 59380, 71870, 74470, 89080, 89800, 99400,
        101800, 116330, 117890, 126460, 129000, 144350, 145690, 154740, 156680, 165750, 167220, 178230,
        179290, 189970,
      ],
    ),
  },
};

export function styleRecording(style: AdhanStyle, fajr: boolean): AdhanRecording {
  const kind = fajr ? 'fajr' : 'standard';
  return ADHAN_STYLE_RECORDINGS[style]?.[kind] ?? ADHAN_RECORDINGS[kind];
}
