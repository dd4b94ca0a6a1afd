import { StyleSheet, View } from 'react-native';
import { eidDirectionsUrl, type MasjidEidView } from '@/core/companion/eid';
import { openLink } from '@/src/platform/links';
import { Text } from '@/src/platform/text';
import { Chips } from '@/src/ui/controls/Chips';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type Props = {
  view: MasjidEidView;
  /** The user goes to another one of the prayers. */
  onChoose?: (index: number) => void;
};

/** When and where a masjid prays Eid, and which of its prayers the user goes to. */
export function EidPrayers({ view, onChoose }: Props) {
  const { t } = useI18n();
  const { status, confirmed, place, sessions, ask, none } = view;
  const directions = place && eidDirectionsUrl(place, 'android');
  const options = sessions.map(({ index, time, label }) => ({
    value: index,
    label: label ? `${time} · ${label}` : time,
  }));
  const going = sessions.findIndex((session) => session.going);
  return (
    <View testID="eid.prayers" style={styles.prayers}>
      {status && <Text style={[text.body, confirmed && { color: color.cream }]}>{status}</Text>}
      {place && (
        <View>
          <Text style={text.name}>{place.line}</Text>
          <Text style={[text.help, { color: color.gold }]}>{t('eid.notMasjid')}</Text>
          {place.address && <Text style={text.detail}>{place.address}</Text>}
          {place.notes && <Text style={text.help}>{place.notes}</Text>}
        </View>
      )}
      {onChoose && options.length > 1 ? (
        <Chips label={t('eid.ask')} options={options} value={going} onChange={onChoose} />
      ) : (
        options.length > 0 && (
          <Text style={text.bigFigure}>{options.map(({ label }) => label).join('  ·  ')}</Text>
        )
      )}
      {ask && <Text style={text.help}>{ask}</Text>}
      {none && <Text style={text.body}>{none}</Text>}
      {directions && (
        <Tap
          aria-label={t('eid.directions')}
          onPress={() => openLink(directions)}
          style={styles.directions}
          pressedStyle={{ opacity: 0.7 }}
        >
          <Icon name="mapPin" size={18} color={color.aqua} />
          <Text style={text.link}>{t('eid.directions')}</Text>
        </Tap>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  prayers: { gap: 10 },
  directions: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 8 },
});
