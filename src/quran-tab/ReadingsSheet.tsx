import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { planDayOf } from '@/core/document/plan';
import { READING_COLORS, READING_NAME_MAX, READINGS_MAX, type ReadingColor } from '@/core/document/terms';
import { withActiveReading } from '@/core/document/updaters';
import { planReadingLine } from '@/core/plans/lines';
import { planFor } from '@/core/plans/list';
import { addReading, freeReadingColor, type ReadingRow, readingRows } from '@/core/quran-tab/readings';
import { type Removal, readingRemoval } from '@/core/quran-tab/removals';
import { requestPlanSheet } from '@/src/plans/sheets';
import { useFontScale } from '@/src/platform/font-scale';
import { Text } from '@/src/platform/text';
import { timeToAct } from '@/src/platform/time-to-act';
import { READING_INK } from '@/src/quran/inks';
import { settings } from '@/src/state/settings';
import { UNDO_MS } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { Segmented } from '@/src/ui/controls/Segmented';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { TextField } from '@/src/ui/controls/TextField';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { UndoLine } from '@/src/ui/UndoLine';
import { useSecondTapGuard } from '@/src/ui/use-second-tap-guard';

type Props = { open: boolean; onClose: () => void };

/** Switches between readings, adds and removes them. */
export function ReadingsSheet({ open, onClose }: Props) {
  const { t } = useI18n();
  return (
    <Sheet open={open} onClose={onClose} title={t('qtab.readings.title')} subtitle={t('qtab.readings.sub')}>
      <Readings onClose={onClose} />
    </Sheet>
  );
}

function Readings({ onClose }: Pick<Props, 'onClose'>) {
  const { t } = useI18n();
  const rows = useView((now, settings, i18n) =>
    readingRows(settings, i18n).map((row) => {
      const plan = planFor(settings, row.id);
      return { ...row, planLine: plan ? planReadingLine(plan, planDayOf(now), i18n) : '' };
    }),
  );
  const [removed, setRemoved] = useState<(Removal & { key: number }) | null>(null);
  const guard = useSecondTapGuard([rows.length], true);
  const remove = (id: string) => {
    const removal = readingRemoval(settings.read(), id);
    if (removal && settings.update(removal.apply)) setRemoved({ ...removal, key: Date.now() });
  };
  const makePlan = (id: string) => {
    onClose();
    requestPlanSheet(id);
  };
  return (
    <View testID="readings" {...guard} style={styles.all}>
      {removed && (
        <UndoLine
          key={removed.key}
          testID="readings.undo"
          text={t('qtab.readings.removed')}
          ms={timeToAct(UNDO_MS)}
          onUndo={() => settings.update(removed.undo)}
          onGone={() => setRemoved((now) => (now === removed ? null : now))}
        />
      )}
      <View>
        {rows.map((row) => (
          <Row
            key={row.id}
            row={row}
            onPlan={() => makePlan(row.id)}
            onRemove={() => remove(row.id)}
            onSwitch={() => settings.update((now) => withActiveReading(now, row.id))}
          />
        ))}
      </View>
      {rows.length < READINGS_MAX ? (
        <NewReading free={freeReadingColor(rows)} />
      ) : (
        <Text style={text.help}>{t('qtab.readings.max')}</Text>
      )}
    </View>
  );
}

type RowProps = {
  row: ReadingRow & { planLine: string };
  onPlan: () => void;
  onSwitch: () => void;
  onRemove: () => void;
};

/** With less room than this, at the standard text size, the buttons stand below the words. */
const WORDS_WIDTH = 110;

function Row({ row, onPlan, onSwitch, onRemove }: RowProps) {
  const { t } = useI18n();
  const { id, name, detail, active, planLine, removable } = row;
  const tint = READING_INK[row.color];
  const scale = useFontScale();
  return (
    <View style={styles.row}>
      <View style={[styles.badge, { backgroundColor: `${tint}22` }]}>
        <Icon name="bookmarkOn" size={20} color={tint} />
      </View>
      <View style={[styles.words, { minWidth: WORDS_WIDTH * scale }]}>
        <Text style={text.name}>{name}</Text>
        <Text style={text.help}>{detail}</Text>
        {planLine ? (
          <View testID={`readings.plan.${id}`} style={styles.plan}>
            <Icon name="flag" size={14} color={color.gold} />
            <Text style={[text.help, styles.shrinks]}>{planLine}</Text>
          </View>
        ) : (
          <Pressable
            role="button"
            aria-label={t('plan.line.noneLabel', { name })}
            hitSlop={12}
            onPress={onPlan}
            style={({ pressed }) => [styles.plan, pressed && { opacity: 0.7 }]}
          >
            <Icon name="flag" size={14} color={color.aqua} />
            <Text style={[text.help, { color: color.aqua }]}>{t('plan.line.none')}</Text>
          </Pressable>
        )}
      </View>
      <View style={styles.acts}>
        {active ? (
          <Text style={[text.label, { color: color.gold }]}>{t('qtab.readings.active')}</Text>
        ) : (
          <SmallButton
            label={t('qtab.readings.switch')}
            accessibilityLabel={t('qtab.readings.switchTo', { name })}
            onPress={onSwitch}
          />
        )}
        {removable && (
          <Pressable
            role="button"
            aria-label={t('qtab.readings.removeNamed', { name })}
            onPress={onRemove}
            style={({ pressed }) => [styles.remove, pressed && { opacity: 0.6 }]}
          >
            <Text style={text.label}>{t('qtab.readings.remove')}</Text>
          </Pressable>
        )}
      </View>
    </View>
  );
}

function NewReading({ free }: { free: ReadingColor }) {
  const i18n = useI18n();
  const { t } = i18n;
  const [name, setName] = useState('');
  const [chosen, setChosen] = useState<ReadingColor | null>(null);
  const [from, setFrom] = useState<'start' | 'here'>('start');
  const shown = chosen ?? free;

  const start = () => {
    const id = `r${Date.now().toString(36)}`;
    if (!settings.update((now) => addReading(now, { id, name, color: shown, from }, i18n))) return;
    setName('');
    setChosen(null);
    setFrom('start');
  };
  return (
    <View style={styles.form}>
      <Text style={text.label}>{t('qtab.readings.new')}</Text>
      <TextField
        label={t('qtab.readings.name')}
        placeholder={t('qtab.readings.placeholder')}
        value={name}
        onChangeText={setName}
        maxLength={READING_NAME_MAX}
        autoCorrect={false}
        returnKeyType="done"
      />
      <View role="radiogroup" aria-label={t('qtab.readings.color')} style={styles.colors}>
        {READING_COLORS.map((each) => (
          <Pressable
            key={each}
            role="radio"
            aria-checked={each === shown}
            aria-label={t(`qtab.readings.color.${each}`)}
            onPress={() => setChosen(each)}
            style={[styles.ring, each === shown && { borderColor: READING_INK[each] }]}
          >
            <View style={[styles.swatch, { backgroundColor: READING_INK[each] }]} />
          </Pressable>
        ))}
      </View>
      <Segmented
        label={t('qtab.readings.startAt')}
        value={from}
        onChange={setFrom}
        options={[
          { value: 'start', label: t('qtab.readings.fromStart') },
          { value: 'here', label: t('qtab.readings.fromHere') },
        ]}
      />
      <Button testID="readings.start" label={t('qtab.readings.start')} onPress={start} />
    </View>
  );
}

const styles = StyleSheet.create({
  all: { gap: 18, paddingBottom: 10 },
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 12,
    borderBottomWidth: 1,
    borderBottomColor: color.hairline,
  },
  badge: { width: 42, height: 42, borderRadius: 21, alignItems: 'center', justifyContent: 'center' },
  words: { flex: 1, gap: 2 },
  plan: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  shrinks: { flexShrink: 1 },
  acts: { marginStart: 'auto', alignItems: 'flex-end', gap: 4 },
  remove: { minHeight: 44, justifyContent: 'center' },
  form: { gap: 12 },
  colors: { flexDirection: 'row', gap: 8 },
  ring: {
    width: 46,
    height: 46,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderRadius: 23,
    borderColor: 'transparent',
  },
  swatch: { width: 30, height: 30, borderRadius: 15 },
});
