import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  chooseEidSessionIn,
  eidDirectionsUrl,
  eidSheetView,
  type MasjidEidView,
  masjidEidView,
} from '@/core/companion/eid';
import type { Settings } from '@/core/document/document';
import { joined } from '@/core/masjid/times-text';
import { openLink } from '@/src/platform/links';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { Chips } from '@/src/ui/controls/Chips';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { EidEditor } from './EidEditor';
import { Heading } from './parts';

type Choose = (index: number) => void;

/** The Eid prayers of a masjid. With several, the user picks the one they go to, where that is theirs to say. */
export function EidPrayers({ view, onChoose }: { view: MasjidEidView; onChoose?: Choose }) {
  const { t } = useI18n();
  const { sessions, place } = view;
  const options = sessions.map(({ index, time, label }) => ({ value: index, label: joined([time, label]) }));
  const going = sessions.find((session) => session.going)?.index ?? 0;
  const directions = place && eidDirectionsUrl(place, 'android');
  return (
    <View testID="eid.prayers" style={styles.part}>
      {view.status !== '' && (
        <Text style={[text.help, view.confirmed && { color: color.cream }]}>{view.status}</Text>
      )}
      {place && (
        <View>
          <Text style={text.smallName}>{place.line}</Text>
          <Text style={[text.help, { color: color.gold }]}>{t('eid.notMasjid')}</Text>
          {place.address !== '' && <Text style={text.detail}>{place.address}</Text>}
          {place.notes !== '' && <Text style={text.detail}>{place.notes}</Text>}
        </View>
      )}
      {onChoose && sessions.length > 1 ? (
        <Chips label={t('eid.ask')} options={options} value={going} onChange={onChoose} />
      ) : (
        options.length > 0 && <Text style={text.figure}>{joined(options.map(({ label }) => label))}</Text>
      )}
      {view.ask !== '' && onChoose && <Text style={text.help}>{view.ask}</Text>}
      {view.none !== '' && <Text style={text.help}>{view.none}</Text>}
      {directions && (
        <SmallButton
          kind="quiet"
          icon="mapPin"
          label={t('eid.directions')}
          onPress={() => void openLink(directions)}
          style={styles.directions}
        />
      )}
    </View>
  );
}

type CardProps = {
  /** The settings as if the masjid of the page were the user's; null while nothing is known of it. */
  doc: Settings | null;
  name: string;
  /** Whose choice of a prayer is made here. */
  choose: 'default' | 'today' | null;
  edit: boolean;
};

/** The Eid on a masjid's page. */
export function MasjidEidCard({ doc, name, choose, edit }: CardProps) {
  const { t } = useI18n();
  const [editing, setEditing] = useState(false);
  const view = useView((now, _, i18n) => doc && masjidEidView(doc, name, now, i18n), [doc, name]);
  if (!view && !edit) return null;
  const has = view !== null && view.sessions.length > 0;
  const onChoose = choose
    ? (index: number) => settings.update((now) => chooseEidSessionIn(now, choose === 'today', index))
    : undefined;
  return (
    <View testID="masjid.eid" style={styles.part}>
      <Heading gold={Boolean(view?.ahead)}>{view?.heading ?? t('eid.prayers')}</Heading>
      <Glass strip style={styles.card}>
        {view && view.title !== '' && <Text style={text.cardTitle}>{view.title}</Text>}
        {view ? (
          <EidPrayers view={view} onChoose={onChoose} />
        ) : (
          <Text style={text.help}>{t('eid.none', { masjid: name || t('eid.yourMasjid') })}</Text>
        )}
        {edit && (
          <SmallButton
            kind="quiet"
            icon={has ? 'edit' : 'plus'}
            label={t(has ? 'eid.edit.change' : 'eid.edit.add')}
            onPress={() => setEditing(true)}
            style={styles.directions}
          />
        )}
      </Glass>
      {edit && <EidEditor open={editing} name={name} onClose={() => setEditing(false)} />}
    </View>
  );
}

/** The Eid of the masjid in force, for the home; null while none is near. */
export function useEidSheetPrayers() {
  const view = useView((now, of, i18n) => eidSheetView(now, of, i18n));
  if (!view) return null;
  const choose = (index: number) => settings.update((now) => chooseEidSessionIn(now, view.forToday, index));
  return { title: view.title, body: <EidPrayers view={view} onChoose={choose} /> };
}

const styles = StyleSheet.create({
  part: { gap: 12 },
  card: { gap: 12, padding: 18 },
  directions: { alignSelf: 'flex-start' },
});
