import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isFastPaused } from '@/core/companion/fast-records';
import { withNotNow } from '@/core/companion/invitation';
import { type InvitationView, invitationView } from '@/core/companion/prayer-cards';
import { type WindowKey, windowKeyAt } from '@/core/document/records';
import { Actions, Card, Quote } from '@/src/companion/parts';
import { usePrayerView } from '@/src/companion/use-prayer-view';
import { useSilentSave } from '@/src/companion/use-silent-save';
import { Text } from '@/src/platform/text';
import { AyahText } from '@/src/quran/AyahText';
import { openPlace, openReader } from '@/src/state/openers';
import { device, person } from '@/src/state/records';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';

/** One small thing until the next prayer: a question, its verse, a deed or ten verses. */
export function useInvitationCard() {
  const { t } = useI18n();
  const records = device.use();
  const personRecords = person.use();
  // The prayer's time in which the button was pressed. The next prayer begins anew.
  const [opened, setOpened] = useState<WindowKey>();
  const [accepted, setAccepted] = useState<WindowKey>();
  const state = usePrayerView(
    (context, settings, i18n) => {
      const window = windowKeyAt(context, settings.location.zone ?? '');
      const options = {
        verseOpened: opened === window,
        fastPaused: isFastPaused(context.at, settings, personRecords),
      };
      return { window, view: invitationView(context, settings, records, i18n, options) };
    },
    [records, personRecords, opened],
  );
  if (state?.view) {
    const { view } = state;
    return (
      <InvitationCard
        view={view}
        onOpen={() => setOpened(view.window)}
        onAccepted={() => setAccepted(view.window)}
      />
    );
  }
  if (!state || state.window !== accepted) return null;
  return (
    <Card tone="aqua" testID="companion.accepted">
      <LiveText style={text.cardTitle}>{t('companion.deed.done')}</LiveText>
    </Card>
  );
}

type Props = { view: InvitationView; onOpen: () => void; onAccepted: () => void };

function InvitationCard({ view, onOpen, onAccepted }: Props) {
  const { refused, saveDevice } = useSilentSave();
  const { kind, window, heading, question, when, verse, line, quote, notNow, go } = view;
  const putAway = () => saveDevice((now) => withNotNow(now, kind, window));
  const follow = {
    open: onOpen,
    read: () => verse && openReader({ n: String(verse.surah), ayah: String(verse.from), from: 'ramadan' }),
    quran: () => openPlace('/quran'),
    do: () => putAway() && onAccepted(),
  };
  return (
    <Card tone="aqua" heading={heading} refused={refused} testID={`companion.${kind}`}>
      {question && <Text style={verse ? text.body : text.title}>{question}</Text>}
      {when && <Text style={text.fine}>{when}</Text>}
      {verse && (
        <View accessible role="group" aria-label={`${verse.meaning} ${verse.reference}`}>
          <AyahText verse={verse} size={25} style={styles.verse} />
          <Text style={text.lead}>{verse.meaning}</Text>
          <Text style={text.fine}>{verse.reference}</Text>
        </View>
      )}
      {line && <Text style={text.cardTitle}>{line}</Text>}
      {quote && <Quote line={quote} />}
      <Actions
        actions={[
          { label: notNow, onPress: putAway, testID: 'companion.notNow' },
          { label: go.label, onPress: follow[go.does], go: true, testID: 'companion.go' },
        ]}
      />
    </Card>
  );
}

const styles = StyleSheet.create({ verse: { textAlign: 'right', marginBottom: 4 } });
