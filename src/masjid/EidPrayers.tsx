import { StyleSheet, View } from 'react-native';
import { chooseEidSessionIn, eidDirectionsUrl, eidSheetView, type MasjidEidView } from '@/core/companion/eid';
import { joinWithDots } from '@/core/masjid/times-text';
import { openLink } from '@/src/platform/links';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { Chips } from '@/src/ui/controls/Chips';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type Props = {
  view: MasjidEidView;
  /** Chooses the prayer that the user goes to, if they can choose here. */
  onChoose?: (index: number) => void;
};

/** When and where a masjid prays Eid. */
export function EidPrayers({ view, onChoose }: Props) {
  const { t } = useI18n();
  const { sessions, place } = view;
  const options = sessions.map(({ index, time, label }) => ({
    value: index,
    label: joinWithDots([time, label]),
  }));
  const going = sessions.find((session) => session.going)?.index ?? 0;
  const directions = place && eidDirectionsUrl(place, 'android');
  return (
    <View testID="eid.prayers" style={styles.part}>
      {view.status !== '' && (
        <Text style={[text.body, view.confirmed && { color: color.cream }]}>{view.status}</Text>
      )}
      {place && (
        <View>
          <Text style={text.name}>{place.line}</Text>
          <Text style={[text.help, { color: color.gold }]}>{t('eid.notMasjid')}</Text>
          {place.address !== '' && <Text style={text.detail}>{place.address}</Text>}
          {place.notes !== '' && <Text style={text.detail}>{place.notes}</Text>}
        </View>
      )}
      {onChoose && options.length > 1 ? (
        // Until the user has chosen, the first prayer is on: they can press it to choose it.
        <Chips again label={t('eid.ask')} options={options} value={going} onChange={onChoose} />
      ) : (
        options.length > 0 && (
          <Text style={text.bigFigure}>{joinWithDots(options.map(({ label }) => label))}</Text>
        )
      )}
      {view.ask !== '' && onChoose && <Text style={text.help}>{view.ask}</Text>}
      {view.none !== '' && <Text style={text.body}>{view.none}</Text>}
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

/** The Eid of the masjid in force, for the home; null while none is near. */
export function useEidSheetPrayers() {
  const view = useView((now, of, i18n) => eidSheetView(now, of, i18n));
  if (!view) return null;
  const choose = (index: number) => settings.update((now) => chooseEidSessionIn(now, view.forToday, index));
  return { title: view.title, body: <EidPrayers view={view} onChoose={choose} /> };
}

const styles = StyleSheet.create({
  part: { gap: 10 },
  directions: { alignSelf: 'flex-start' },
});
