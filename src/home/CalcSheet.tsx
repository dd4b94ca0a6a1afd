import { type Href, router } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import type { Settings } from '@/core/document/document';
import { withSchool } from '@/core/document/updaters';
import { type CalcCompareView, calcCompare } from '@/core/home/calculation';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { Chevron } from '@/src/ui/Chevron';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { LiveText } from '@/src/ui/LiveRegion';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color, radius } from '@/src/ui/theme';

type Props = {
  open: boolean;
  onClose: () => void;
  /** The masjid whose times the user can compare with. */
  masjid?: string;
};

/** Compares today's prayer times by each method and school. A choice is saved at once. */
export function CalcSheet({ open, onClose, masjid }: Props) {
  const { t } = useI18n();
  const [fine, setFine] = useState(false);
  return (
    <Sheet open={open} onClose={onClose} title={t('home.calc.title')}>
      <Comparison masjid={masjid} fine={fine} onFine={setFine} onClose={onClose} />
    </Sheet>
  );
}

type ComparisonProps = Omit<Props, 'open'> & { fine: boolean; onFine: (open: boolean) => void };

function Comparison({ masjid, fine, onFine, onClose }: ComparisonProps) {
  const { t } = useI18n();
  const { place, method, hint, school, fineTune, note } = useView(
    (...now) => calcCompare(...now, masjid),
    [masjid],
  );
  const [refused, setRefused] = useState(false);
  const save: Save = (change) => setRefused(!settings.update(change, { quiet: true }));
  const closeAndOpen = (href: Href) => () => {
    onClose();
    router.push(href);
  };
  const prayerSettings = closeAndOpen({ pathname: '/settings/[section]', params: { section: 'prayer' } });
  return (
    <View testID="home.calc" style={styles.body}>
      <PlaceRow {...place} onPress={closeAndOpen('/location')} />
      <Methods {...method} save={save} />
      <Text style={text.detail}>{hint}</Text>
      {refused && (
        <LiveText alert style={[text.detail, { color: color.error }]}>
          {t('settingsR3.saveFailed')}
        </LiveText>
      )}
      <Schools {...school} save={save} />
      <FineTune {...fineTune} open={fine} onToggle={() => onFine(!fine)} onPress={prayerSettings} />
      <Text style={text.detail}>{note}</Text>
    </View>
  );
}

const PlaceRow = ({ label, detail, change, onPress }: CalcCompareView['place'] & { onPress: () => void }) => (
  <Pressable
    role="button"
    aria-label={`${label}. ${detail}. ${change}`}
    onPress={onPress}
    style={({ pressed }) => [styles.card, pressed && styles.pressed]}
  >
    <Icon name="mapPin" size={22} color={color.aqua} />
    <TitleAndDetail title={label} detail={detail} />
    <Text style={text.link}>{change} ›</Text>
  </Pressable>
);

type Save = (change: (now: Settings) => Settings) => void;

function Methods({ heading, help, rows, save }: CalcCompareView['method'] & { save: Save }) {
  return (
    <Group heading={heading} help={help}>
      {rows.map(({ id, name, where, times, fajr, isha, selected, error }) => (
        <Choice
          key={id}
          title={name}
          detail={where}
          spokenTimes={error || times}
          selected={selected}
          onPress={() => save((now) => (now.method === id ? now : { ...now, method: id }))}
        >
          {error ? (
            <Text style={[text.help, styles.error]}>{error}</Text>
          ) : (
            <>
              <Text style={text.figure}>{fajr}</Text>
              <Text style={text.figure}>{isha}</Text>
            </>
          )}
        </Choice>
      ))}
    </Group>
  );
}

function Schools({ heading, help, rows, save }: CalcCompareView['school'] & { save: Save }) {
  return (
    <Group heading={heading} help={help}>
      {rows.map(({ id, name, who, asr, selected, writes, error }) => (
        <Choice
          key={id}
          title={name}
          detail={who}
          spokenTimes={error || asr}
          selected={selected}
          onPress={() => save((now) => withSchool(now, writes))}
        >
          <Text style={error ? [text.help, styles.error] : text.figure}>{error || asr}</Text>
        </Choice>
      ))}
    </Group>
  );
}

const Group = ({ heading, help, children }: { heading: string; help: string; children: ReactNode }) => (
  <View role="radiogroup" aria-label={heading} style={styles.group}>
    <View style={styles.headings}>
      <Text role="heading" style={text.cardTitle}>
        {heading}
      </Text>
      <Text style={text.help}>{help}</Text>
    </View>
    {children}
  </View>
);

type ChoiceProps = {
  title: string;
  detail: string;
  spokenTimes: string;
  selected: boolean;
  onPress: () => void;
  children: ReactNode;
};

const Choice = ({ title, detail, spokenTimes, selected, onPress, children }: ChoiceProps) => (
  <Pressable
    role="radio"
    aria-checked={selected}
    aria-label={[title, detail, spokenTimes].join('. ')}
    onPress={onPress}
    style={({ pressed }) => [styles.choice, selected && styles.chosen, pressed && styles.pressed]}
  >
    <View style={[styles.ring, selected && { borderColor: color.gold }]}>
      {selected && <View style={styles.dot} />}
    </View>
    <TitleAndDetail title={title} detail={detail} />
    <View style={styles.end}>{children}</View>
  </Pressable>
);

type FineTuneProps = CalcCompareView['fineTune'] & {
  open: boolean;
  onToggle: () => void;
  onPress: () => void;
};

const FineTune = ({ heading, adjust, fajrShown, open, onToggle, onPress }: FineTuneProps) => (
  <View>
    <Pressable
      role="button"
      aria-expanded={open}
      onPress={onToggle}
      style={({ pressed }) => [styles.fold, pressed && { opacity: 0.7 }]}
    >
      <Text style={text.cardTitle}>{heading}</Text>
      <Icon name={open ? 'chevronUp' : 'chevronDown'} size={18} color={color.cream2} />
    </Pressable>
    {open &&
      [
        { title: adjust.label, detail: adjust.help },
        { title: fajrShown.label, detail: fajrShown.value },
      ].map((row) => (
        <Pressable
          key={row.title}
          role="button"
          onPress={onPress}
          style={({ pressed }) => [styles.link, pressed && styles.pressed]}
        >
          <TitleAndDetail {...row} />
          <Chevron />
        </Pressable>
      ))}
  </View>
);

const TitleAndDetail = ({ title, detail }: { title: string; detail: string }) => (
  <View style={styles.words}>
    <Text style={text.smallName}>{title}</Text>
    <Text style={text.help}>{detail}</Text>
  </View>
);

const styles = StyleSheet.create({
  body: { gap: 18, paddingBottom: 8 },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingVertical: 12,
    paddingHorizontal: 16,
    borderRadius: radius.strip,
    borderWidth: 1,
    borderColor: color.glassEdge,
  },
  pressed: { opacity: 0.8 },
  group: { gap: 4 },
  headings: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', gap: 8, marginBottom: 4 },
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 62,
    paddingVertical: 8,
    paddingHorizontal: 14,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: 'transparent',
  },
  chosen: { borderColor: color.goldLine, backgroundColor: 'rgba(245, 194, 124, 0.08)' },
  ring: {
    width: 20,
    height: 20,
    borderRadius: 10,
    borderWidth: 1.5,
    borderColor: color.cream3,
    alignItems: 'center',
    justifyContent: 'center',
  },
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: color.gold },
  words: { flex: 1, gap: 1 },
  end: { alignItems: 'flex-end', flexShrink: 0, maxWidth: '45%' },
  error: { textAlign: 'right' },
  fold: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', minHeight: 44 },
  link: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 56, paddingVertical: 8 },
});
