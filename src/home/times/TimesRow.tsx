import { memo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import type { SoundKind } from '@/core/adhan/sound';
import type { DayRow } from '@/core/home/day-rows';
import type { TimesColumns } from '@/core/home/times-columns';
import { TIMES_TEXT_SCALE } from '@/core/home/times-panel';
import type { I18n, TextPart } from '@/core/text/i18n';
import { useFontScale } from '@/src/platform/font-scale';
import { useI18n } from '@/src/ui/i18n';
import { PrayerIcon } from '@/src/ui/icons/Icon';
import { SoundSign } from '@/src/ui/SoundSign';
import { color, font, tabular } from '@/src/ui/theme';
import { column, FAINT_LINE, GOLD_EDGE, GOLD_FILL, type TimesHandlers } from './panel';
import { TimesText } from './TimesText';

type Props = {
  row: DayRow;
  /** Whether the days have a column of iqamah times. */
  iqamahs: boolean;
  columns: TimesColumns;
} & Pick<TimesHandlers, 'onSound' | 'onQiyam'>;

/** One row of a day. The row of the night prayer is a button as a whole. */
export const TimesRow = memo(function TimesRow({ row, iqamahs, columns, onSound, onQiyam }: Props) {
  const i18n = useI18n();
  const { id, name, night } = row;
  const label = rowLabel(row, i18n);
  const line = <TimesLine row={row} iqamahs={iqamahs} columns={columns} chevron={!!night} />;
  if (night)
    return (
      <Pressable
        role="button"
        aria-label={label}
        accessibilityHint={i18n.t('home.times.qiyam.hint')}
        onPress={() => onQiyam(night)}
        style={({ pressed }) => [styles.row, pressed && { opacity: 0.8 }]}
      >
        {line}
        <View style={column.sound} />
      </Pressable>
    );
  return (
    <View style={[styles.row, row.state === 'on' && styles.on]}>
      <View accessible role="group" aria-label={label} style={styles.grows}>
        {line}
      </View>
      {row.fard ? (
        <Pressable
          role="button"
          testID={`home.times.sign.${id}`}
          aria-label={i18n.t('home.times.sound.prayer', {
            prayer: name,
            sound: i18n.t(`home.times.sound.${soundOf(row)}`),
          })}
          hitSlop={2}
          onPress={() => onSound(id)}
          style={({ pressed }) => [column.sound, styles.sign, pressed && { opacity: 0.7 }]}
        >
          <Sign sound={soundOf(row)} />
        </Pressable>
      ) : (
        <View style={column.sound} />
      )}
    </View>
  );
});

const soundOf = ({ off, sound }: DayRow): SoundKind => (off ? 'off' : (sound ?? 'adhan'));

const Sign = ({ sound }: { sound: SoundKind }) => (
  <SoundSign sound={sound} ink={sound === 'adhan' ? color.cream3 : undefined} />
);

type LineProps = Pick<Props, 'row' | 'iqamahs' | 'columns'> & { chevron: boolean };

function TimesLine({ row, iqamahs, columns, chevron }: LineProps) {
  const on = row.state === 'on';
  const lesser = !row.fard && !row.gold;
  const golden = on || row.gold;
  const ink = golden ? color.gold : lesser || row.state === 'past' ? color.cream3 : color.cream;
  const size = lesser ? columns.size * LESSER : columns.size;
  const under = { marginStart: columns.glyph };
  /** Draws the line below close to the name. Larger letters leave less room between them. */
  const lift = -12 / Math.min(TIMES_TEXT_SCALE, useFontScale());
  // "Now" and "Next" stand beside the name, or under it where the times leave no room.
  const tag = row.tag !== '' && (
    <TimesText size={11} style={[styles.tag, on && { color: color.gold }]}>
      {columns.tag ? `  ${row.tag}` : row.countdown || row.sub ? `${row.tag} · ` : row.tag}
    </TimesText>
  );
  const time = [styles.time, column.time, { width: columns.width, color: ink }];
  return (
    <View aria-hidden style={styles.grows}>
      <View style={styles.line}>
        <View style={styles.prayer}>
          {columns.glyph > 0 && (
            <View style={{ width: columns.glyph }}>
              <PrayerIcon
                name={row.id === 'iftar' ? 'maghrib' : row.id}
                width={lesser ? 21 : 26}
                color={golden ? color.gold : color.cream3}
              />
            </View>
          )}
          <View style={styles.names}>
            <TimesText numberOfLines={1} size={size} style={[styles.name, { color: ink }]}>
              {row.name}
              {columns.tag && tag}
              {chevron && ' ›'}
            </TimesText>
          </View>
        </View>
        <TimesText numberOfLines={1} size={size} style={time}>
          {row.time}
        </TimesText>
        {iqamahs && (
          <TimesText
            testID="home.times.iqamah"
            numberOfLines={1}
            size={size}
            style={[
              time,
              { color: on || row.changed ? color.gold : color.goldLine },
              row.changed && styles.changed,
            ]}
          >
            {row.iqamah}
          </TimesText>
        )}
      </View>
      {(row.sub !== '' || (tag && !columns.tag && !row.countdown)) && (
        <TimesText
          numberOfLines={1}
          size={Math.min(14, LESSER * columns.size)}
          style={[styles.sub, under, { marginTop: lift }]}
        >
          {!columns.tag && !row.countdown && tag}
          {row.sub}
        </TimesText>
      )}
      {row.countdown && (
        <View style={[styles.countdown, under]}>
          {!columns.tag && tag}
          <Parts parts={row.countdown} size={Math.min(16, columns.size)} />
        </View>
      )}
    </View>
  );
}

/** One text in which the filled-in values stand out. */
const Parts = ({ parts, size }: { parts: readonly TextPart[]; size: number }) => (
  <TimesText size={size} style={tabular}>
    {parts.map(({ text, value }, at) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of one text have no other name
      <TimesText key={at} size={size} style={value && styles.value}>
        {text}
      </TimesText>
    ))}
  </TimesText>
);

function rowLabel(row: DayRow, i18n: I18n) {
  const iqamah = row.iqamah && `${i18n.t('home.iqamah')} ${row.iqamahUnknown ? row.iqamahNote : row.iqamah}`;
  const changed = row.changed && i18n.t('home.times.changed');
  const countdown = row.countdown?.map(({ text }) => text).join('');
  return [row.name, row.tag, row.sub, row.time, iqamah, changed, countdown].filter(Boolean).join('. ');
}

/** The font size of sunrise and the night prayer, relative to the five prayers. */
const LESSER = 16 / 19;
/** How far the band of the current prayer reaches beyond the other rows. */
const BAND = 9;

const styles = StyleSheet.create({
  grows: { flex: 1 },
  row: {
    flexDirection: 'row',
    minHeight: 48,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: FAINT_LINE,
  },
  on: {
    marginHorizontal: -BAND,
    paddingHorizontal: BAND - 1,
    marginTop: -1,
    borderWidth: 1,
    borderRadius: 14,
    borderColor: GOLD_EDGE,
    backgroundColor: GOLD_FILL,
  },
  line: { flexDirection: 'row', alignItems: 'center', minHeight: 47 },
  prayer: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  /** Large letters reach below their line, where they would be cut off. */
  name: { fontFamily: font.textStrong, paddingBottom: 4, marginBottom: -4 },
  tag: { fontFamily: font.caps, letterSpacing: 1, textTransform: 'uppercase', color: color.cream3 },
  names: { flex: 1, paddingVertical: 3 },
  sub: { marginBottom: 8, color: color.goldLine },
  time: { ...tabular, fontFamily: font.numeral, textAlign: 'right' },
  changed: { textDecorationLine: 'underline', textDecorationColor: color.gold },
  sign: { marginTop: 4 },
  countdown: { flexDirection: 'row', alignItems: 'baseline', paddingBottom: 11, marginTop: -2 },
  value: { fontFamily: font.textStrong, color: color.gold },
});
