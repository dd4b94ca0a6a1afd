import { type ReactNode, useContext, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { HifzSettings } from '@/core/document/document';
import { HIFZ_REPEAT_PRESETS, HIFZ_WHOS } from '@/core/document/terms';
import { choiceOf, PRESETS, type SetupChoice, sizeOf, sizeOptions, withSetup } from '@/core/hifz/setup';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { Button } from '@/src/ui/controls/Button';
import { Chips } from '@/src/ui/controls/Chips';
import { Switch } from '@/src/ui/controls/Switch';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { ListeningAidContext } from './aid';
import { IconRow } from './parts';

type Props = { open: boolean; onClose: () => void };

/** Asks who learns and how much a day. Saves only when the button is pressed. */
export function SetupSheet({ open, onClose }: Props) {
  const { t } = useI18n();
  const setUp = settings.use(({ hifz }) => hifz.setup);
  const [choice, setChoice] = useState<SetupChoice | null>(null);
  if (open && !choice) setChoice(choiceOf(settings.read().hifz));
  const save = () => {
    const saved = choice && settings.update((now) => ({ ...now, hifz: withSetup(now.hifz, choice) }));
    onClose();
    if (!saved) toast(t('settings.saveFailed.phone'));
  };
  return (
    <Sheet
      open={open}
      onClose={onClose}
      onGone={() => setChoice(null)}
      title={t('hifzSide.setup.title')}
      subtitle={t('hifzSide.setup.sub')}
      footer={
        <Button
          label={t(setUp ? 'hifzSide.setup.save' : 'hifzSide.setup.begin')}
          onPress={save}
          testID="hifz.setup.save"
        />
      }
    >
      {choice && <Choices choice={choice} onChange={(change) => setChoice({ ...choice, ...change })} />}
    </Sheet>
  );
}

const REPEAT_NOTES = ['quick', 'steady', 'school'] as const;
const WHO_ICONS = { adult: 'person', child: 'child' } as const;

type ChoicesProps = { choice: SetupChoice; onChange: (change: Partial<SetupChoice>) => void };

function Choices({ choice, onChange }: ChoicesProps) {
  const i18n = useI18n();
  const { t, number } = i18n;
  const { SetUp } = useContext(ListeningAidContext);
  const { who, repeats, dua } = choice;
  const preset = HIFZ_REPEAT_PRESETS.some((each) => each === repeats);
  const duaLabel = t('hifzSide.setup.before.dua');
  return (
    <>
      <SetupPart icon="person" title={t('hifzSide.setup.who')}>
        <Chips
          label={t('hifzSide.setup.who')}
          columns={2}
          options={HIFZ_WHOS.map((each) => ({
            value: each,
            label: t(`hifzSide.setup.who.${each}`),
            icon: WHO_ICONS[each],
          }))}
          value={who}
          again
          onChange={(next: HifzSettings['who']) => onChange(PRESETS[next])}
        />
      </SetupPart>
      <SetupPart icon="book" title={t('hifzSide.setup.size')}>
        <Chips
          label={t('hifzSide.setup.size')}
          options={sizeOptions(choice, i18n)}
          value={choice.unit === 'ayah' ? `ayah:${choice.size}` : choice.unit}
          onChange={(value) => onChange(sizeOf(value))}
        />
        <Text style={text.help}>{t('hifzSide.setup.size.note')}</Text>
      </SetupPart>
      <SetupPart icon="beads" title={t('hifzSide.setup.repeats')}>
        <Chips
          label={t('hifzSide.setup.repeats')}
          columns={3}
          options={HIFZ_REPEAT_PRESETS.map((n, at) => ({
            value: n,
            label: t('hifzSide.setup.repeats.clean', { n: number(n) }),
            note: t(`hifzSide.setup.repeats.${REPEAT_NOTES[at]}`),
          }))}
          value={repeats}
          onChange={(next) => onChange({ repeats: next })}
        />
        {!preset && (
          <Text style={text.help}>{t('hifzSide.setup.repeats.other', { n: number(repeats) })}</Text>
        )}
      </SetupPart>
      <SetupPart icon="mapPin" title={t('hifzSide.setup.start')}>
        <IconRow
          icon="flag"
          name={t('hifzSide.setup.start.name')}
          detail={t('hifzSide.setup.start.detail')}
          last
        />
      </SetupPart>
      {SetUp && (
        <SetupPart icon="mic" title={t('hifzR2.setup.listener')}>
          <Text style={text.help}>{`${t('hifzR2.setup.listener.text')} ${t('hifzR2.limits')}`}</Text>
          {who === 'child' ? (
            <Text style={text.help}>{t('hifzR2.setup.child')}</Text>
          ) : (
            <>
              <SetUp />
              <Text style={text.help}>{t('hifzR2.setup.later')}</Text>
            </>
          )}
        </SetupPart>
      )}
      <SetupPart icon="ear" title={t('hifzSide.setup.before')}>
        <View style={styles.line}>
          <Text style={[text.body, styles.words]}>{t('hifzSide.setup.before.audhu')}</Text>
          <Text style={text.label}>{t('hifzSide.setup.before.always')}</Text>
        </View>
        <View style={styles.line}>
          <Text style={[text.body, styles.words]}>{duaLabel}</Text>
          <Switch on={dua} label={duaLabel} onPress={() => onChange({ dua: !dua })} />
        </View>
      </SetupPart>
    </>
  );
}

const SetupPart = ({ icon, title, children }: { icon: IconName; title: string; children: ReactNode }) => (
  <View style={styles.part}>
    <View style={styles.head}>
      <Icon name={icon} size={16} color={color.goldLine} />
      <Text role="heading" aria-level={2} aria-label={title} style={[text.label, styles.words]}>
        {title}
      </Text>
    </View>
    {children}
  </View>
);

const styles = StyleSheet.create({
  part: { gap: 10, marginBottom: 24 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  line: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 16 },
  words: { flex: 1 },
});
