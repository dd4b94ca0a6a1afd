import { Pressable, StyleSheet, Text, type TextStyle } from 'react-native';
import type { AyahMarkRow, RukuMarkView } from '@/core/quran/signs';
import { color, font } from '@/src/ui/theme';

// The signs beside an ayah. A press on one explains it.

type Say = (say: string) => void;

/** The room that the sign of a ruku takes beside Arabic of this size. */
export const rukuWidth = (size: number) => unit(size) * 1.05;
export const rukuHeight = (size: number) => unit(size) * 2.1;
const unit = (size: number) => size * 0.7;

/** The letter ain with its three numbers: in the surah, the ayahs, in the juz. */
export function RukuMark({ mark, size, onSay }: { mark: RukuMarkView; size: number; onSay: Say }) {
  const u = unit(size);
  const small = Math.max(9, u * 0.44);
  const number: TextStyle = { fontSize: small, lineHeight: small * 1.25 };
  return (
    <Pressable
      role="button"
      aria-label={mark.say}
      hitSlop={11}
      onPress={() => onSay(mark.say)}
      style={{ width: rukuWidth(size), height: rukuHeight(size) }}
    >
      <Piece text={mark.above} style={[number, styles.gold, { top: 0 }]} />
      <Piece text="ع" style={[styles.gold, { top: u * 0.36, fontSize: u * 0.78, lineHeight: u * 1.05 }]} />
      <Piece
        text={mark.inside}
        style={[number, styles.cream, { top: u * 0.66, left: u * 0.56, right: undefined }]}
      />
      <Piece text={mark.below} style={[number, styles.gold, { bottom: 0 }]} />
    </Pressable>
  );
}

const Piece = ({ text, style }: { text: string; style: TextStyle | TextStyle[] | object[] }) => (
  <Text allowFontScaling={false} style={[styles.piece, style]}>
    {text}
  </Text>
);

type SajdahProps = { label: string; say: string; size: number; onSay: Say };

export function SajdahChip({ label, say, size, onSay }: SajdahProps) {
  const height = Math.max(16, size * 0.62);
  return (
    <Pressable
      role="button"
      aria-label={say}
      hitSlop={6}
      onPress={() => onSay(say)}
      style={[styles.sajdah, { height, borderRadius: height / 2, marginHorizontal: size * 0.12 }]}
    >
      <Text
        allowFontScaling={false}
        style={[styles.chip, styles.aqua, { fontSize: Math.max(8.5, size * 0.3) }]}
      >
        {label}
      </Text>
    </Pressable>
  );
}

type StartProps = {
  label: string;
  tone: AyahMarkRow['kind'] | 'note';
  onPress: () => void;
  accessibilityLabel: string;
};

/** Where a juz, a hizb or a page begins, or a note is kept. */
export function StartChip({ label, tone, onPress, accessibilityLabel }: StartProps) {
  const look = tone === 'juz' || tone === 'hizb' ? 'gold' : tone === 'note' ? 'aqua' : 'muted';
  return (
    <Pressable
      role="button"
      aria-label={accessibilityLabel}
      hitSlop={{ top: 11, bottom: 11, left: 2, right: 2 }}
      onPress={onPress}
      style={[styles.start, EDGES[look]]}
    >
      <Text numberOfLines={1} allowFontScaling={false} style={[styles.chip, styles[look], { fontSize: 11 }]}>
        {label}
      </Text>
    </Pressable>
  );
}

const EDGES = {
  gold: { borderColor: 'rgba(201, 169, 110, 0.5)', backgroundColor: 'rgba(245, 194, 124, 0.07)' },
  aqua: { borderColor: 'rgba(111, 224, 239, 0.5)' },
  muted: { borderColor: 'rgba(246, 236, 216, 0.16)' },
};

const styles = StyleSheet.create({
  piece: { position: 'absolute', left: 0, right: 0, textAlign: 'center', fontFamily: font.arabic },
  gold: { color: color.gold },
  cream: { color: color.cream },
  aqua: { color: color.aqua },
  muted: { color: color.cream3 },
  chip: { fontFamily: font.ui, textTransform: 'uppercase', letterSpacing: 0.6 },
  sajdah: {
    justifyContent: 'center',
    paddingHorizontal: 7,
    borderWidth: 1,
    borderColor: 'rgba(111, 224, 239, 0.6)',
    backgroundColor: 'rgba(111, 224, 239, 0.1)',
  },
  start: { height: 22, justifyContent: 'center', paddingHorizontal: 9, borderRadius: 11, borderWidth: 1 },
});
