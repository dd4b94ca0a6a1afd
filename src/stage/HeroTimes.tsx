import { Fragment, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { HeroStep, HomeHero } from '@/core/home/hero';
import { timesRoom } from '@/core/home/hero-fit';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { withLetterSpacing } from '@/src/platform/letter-spacing';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { color, font, stageEdge, tabular } from '@/src/ui/theme';
import { Crossfade } from './Crossfade';
import { StageText } from './pieces';
import { SIGN_SIZES, SignButton, SignHang, type SignProps, SignRule } from './Sign';

type Props = {
  hero: Pick<HomeHero, 'now' | 'begins' | 'iqamah' | 'steps'>;
  /** In the largest font of the stage. */
  big: boolean;
  tablet: boolean;
  /** How far the text follows the phone's text size. */
  cap: number;
  /** The width that the times can take. */
  width: number;
  /** How the adhan will sound. Without it there is no icon. */
  sign?: SignProps;
};

/** The times in the largest font of the stage. Their height stays the same, so that nothing around them moves. */
export function MainTimes({ hero, ...look }: Omit<Props, 'big'>) {
  const minHeight = timesRoom(Math.min(useFontScale(), look.cap), look.tablet);
  const { begins, iqamah, steps = [] } = hero;
  const name = [begins.label, begins.time, iqamah?.time, ...steps.map(({ id, state }) => id + state)];
  return (
    <Crossfade value={hero} changeKey={name.join()}>
      {(times) => (
        <View style={[styles.room, { minHeight }]}>
          <HeroTimes hero={times} big {...look} />
        </View>
      )}
    </Crossfade>
  );
}

/** Shows when the prayer begins and its iqamah, or around the ends of a fast its steps. */
export function HeroTimes({ hero, ...look }: Props) {
  const { now, begins, iqamah, steps } = hero;
  if (steps?.length) {
    if (now) return <StepRow steps={steps} {...look} />;
    const columns = steps.map(({ id, label, time, adhan }) => ({
      label,
      time,
      gold: id === 'iqamah',
      signed: adhan,
    }));
    return <Columns columns={columns} sizes={STEP_SIZES} testID="home.hero.steps" {...look} />;
  }
  const columns = [{ ...begins, gold: false, signed: true }];
  if (iqamah) columns.push({ ...iqamah, gold: true, signed: false });
  return <Columns columns={columns} sizes={TIME_SIZES} {...look} />;
}

type Sizes = Record<
  'big' | 'small',
  Record<'tablet' | 'phone', { time: number; key: number; side: number }>
> & {
  spacing: number;
};

const TIME_SIZES: Sizes = {
  big: { tablet: { time: 46, key: 12, side: 28 }, phone: { time: 33, key: 11, side: 16 } },
  small: { tablet: { time: 34, key: 11, side: 24 }, phone: { time: 27, key: 11, side: 24 } },
  spacing: 0.3,
};

const STEP_SIZES: Sizes = {
  big: { tablet: { time: 40, key: 11, side: 20 }, phone: { time: 25, key: 11, side: 11 } },
  small: { tablet: { time: 30, key: 11, side: 12 }, phone: { time: 22, key: 11, side: 12 } },
  spacing: 0.14,
};

type Column = {
  label: string;
  time: string;
  gold: boolean;
  /** Whether the adhan sounds at this time. */
  signed: boolean;
};

function Columns({
  columns,
  sizes,
  big,
  tablet,
  cap,
  width,
  sign,
  testID,
}: Omit<Props, 'hero'> & { columns: readonly Column[]; sizes: Sizes; testID?: string }) {
  const { time: full, key, side } = sizes[big ? 'big' : 'small'][tablet ? 'tablet' : 'phone'];
  const signSize = SIGN_SIZES[columns.length > 2 ? 'narrow' : tablet ? 'tablet' : 'phone'];
  // A sign between two columns keeps clear of both their times.
  const room = sign && columns.length > 1 ? Math.max(side, signSize.box / 2 + 5) : side;
  const share = (width - SIDES) / columns.length;
  const time = Math.min(full, useSharedSize(columns, share - 2 * room, cap));
  const keyStyle = {
    ...withLetterSpacing(key * sizes.spacing),
    fontSize: key,
    lineHeight: Math.round(key * 1.3),
  };
  const timeStyle = { fontSize: time, lineHeight: Math.round(time * 1.12) };
  return (
    <View testID={testID} style={styles.columns}>
      {columns.map(({ label, time: clock, gold, signed }, at) => (
        <Fragment key={label}>
          {at > 0 &&
            (sign && columns[at - 1].signed ? (
              <SignRule sign={sign} {...signSize} />
            ) : (
              <View testID="home.hero.hairline" style={styles.hairline} />
            ))}
          <View style={[styles.column, { paddingHorizontal: room, maxWidth: share }]}>
            <FitText lines={2} least={0.7} scaleCap={cap} style={[styles.key, keyStyle, gold && styles.gold]}>
              {label.toUpperCase()}
            </FitText>
            <FitText least={0.6} scaleCap={cap} style={[styles.time, timeStyle, gold && styles.gold]}>
              {clock}
            </FitText>
            {sign && signed && at === columns.length - 1 && <SignHang sign={sign} {...signSize} />}
          </View>
        </Fragment>
      ))}
    </View>
  );
}

/** The widths of "12:34 PM" and "12:34", in font sizes. */
const TIME_EM = { hour12: 4.35, hour24: 2.7 };
const SIDES = 36;

/** The font size at which every column has room for its time, so that all have the same. */
function useSharedSize(columns: readonly Column[], each: number, cap: number) {
  const scale = Math.min(useFontScale(), cap);
  const hour12 = columns.some(({ time }) => /\p{L}/u.test(time));
  return Math.floor(each / scale / TIME_EM[hour12 ? 'hour12' : 'hour24']);
}

const STEP_LOOK = {
  done: { ink: color.goldLine, spoken: 'home.step.done' },
  cur: { ink: color.night, spoken: 'home.step.cur' },
  '': { ink: color.cream2, spoken: null },
} as const;

/** The steps once the first has come: those that are over have a tick, the next one is highlighted. */
function StepRow({ steps, big, tablet, cap, sign }: Omit<Props, 'hero'> & { steps: readonly HeroStep[] }) {
  const { t } = useI18n();
  const fontSize = big ? (tablet ? 18 : 15) : 13.5;
  const [height, setHeight] = useState(0);
  // Hides the dashes if the steps wrap onto a second line.
  const dash = [styles.dash, height > 3.5 * fontSize && styles.hidden];
  return (
    <View
      testID="home.hero.steps"
      onLayout={({ nativeEvent: { layout } }) => setHeight(layout.height)}
      style={styles.steps}
    >
      {steps.map(({ id, label, time, state, adhan }, at) => {
        const { ink, spoken } = STEP_LOOK[state];
        return (
          <Fragment key={id}>
            {at > 0 && <View style={dash} />}
            <View
              accessible
              aria-label={spoken ? t(spoken, { step: label, time }) : `${label} ${time}`}
              testID={`home.step.${id}.${state || 'ahead'}`}
              style={[styles.step, state && styles[state]]}
            >
              {state === 'done' && <Icon name="check" size={tablet ? 16 : 14} color={ink} />}
              <StageText
                numberOfLines={1}
                maxFontSizeMultiplier={cap}
                style={[
                  styles.stepText,
                  { fontSize, lineHeight: Math.round(fontSize * 1.2) },
                  state === 'done' && styles.doneText,
                  state === 'cur' && styles.curText,
                ]}
              >
                {`${label} ${time}`}
              </StageText>
              {sign && adhan && <SignButton sign={sign} box={18} size={16} ink={ink} />}
            </View>
          </Fragment>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  room: { maxWidth: '100%', justifyContent: 'center' },
  columns: { flexDirection: 'row', justifyContent: 'center', maxWidth: '100%' },
  column: { alignItems: 'center', justifyContent: 'flex-end', flexShrink: 1, gap: 2 },
  hairline: { width: 1, backgroundColor: 'rgba(212, 180, 120, 0.62)' },
  key: { ...stageEdge, fontFamily: font.caps, color: color.cream, textAlign: 'center' },
  time: { ...stageEdge, ...tabular, fontFamily: font.numeral, color: color.cream },
  gold: { color: color.gold },
  steps: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    rowGap: 6,
  },
  dash: { width: 10, height: 1, backgroundColor: color.goldLine, opacity: 0.7 },
  hidden: { opacity: 0 },
  step: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 11,
    paddingVertical: 3,
    borderWidth: 1,
    borderColor: 'rgba(246, 236, 216, 0.22)',
    borderRadius: 99,
    backgroundColor: 'rgba(4, 16, 26, 0.55)',
  },
  done: { borderColor: 'rgba(201, 169, 110, 0.4)' },
  cur: { backgroundColor: color.gold, borderColor: color.gold },
  stepText: { ...tabular, fontFamily: font.textStrong },
  doneText: { color: color.goldLine },
  curText: { color: color.night, textShadowColor: 'transparent', textShadowRadius: 1 },
});
