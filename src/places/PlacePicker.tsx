import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { ActivityIndicator, FlatList, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type CityIndex, citiesInZone } from '@/core/places/cities';
import { findCities } from '@/core/places/find-cities';
import { deviceTimeZone } from '@/core/prayer/civil-date';
import { dragClosesKeyboardProps } from '@/src/platform/drag-closes-keyboard';
import { Text } from '@/src/platform/text';
import { openPermissions } from '@/src/state/permissions';
import { Button } from '@/src/ui/controls/Button';
import { SearchField } from '@/src/ui/controls/SearchField';
import { TextLink } from '@/src/ui/controls/TextLink';
import { useI18n } from '@/src/ui/i18n';
import { LiveRegion, LiveText } from '@/src/ui/LiveRegion';
import { usePageStyle } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { CityRow } from './CityRow';
import { CoordinateForm } from './CoordinateForm';
import { openCityIndex } from './cities';
import { type LocateStatus, type PlaceChosen, usePlaceChoice } from './use-place-choice';

type Props = {
  /** Stores the place. Until it is done no other can be chosen. */
  onChosen: PlaceChosen;
  header?: ReactNode;
  lead?: string;
};

const ROWS_MAX = 50;
/** Lets the page show before the long list of cities is read. */
const FIRST_DRAWN_MS = 50;
const READ_AGAIN_MS = 3000;

/** Lets the user choose a city, type coordinates, or take the phone's position. */
export function PlacePicker({ onChosen, header, lead }: Props) {
  const { t } = useI18n();
  const { bottom } = useSafeAreaInsets();
  const page = usePageStyle();
  const { choosing, locating, chooseCity, choosePoint, locate } = usePlaceChoice(onChosen);
  const [search, setSearch] = useState('');
  const [typing, setTyping] = useState(false);
  const index = useCityIndex();
  const wanted = search.trim();
  const cities = useMemo(() => index && citiesFor(index, wanted), [index, wanted]);

  return (
    <FlatList
      data={cities ?? []}
      keyExtractor={({ name, region, country }, at) => [name, region, country, at].join('|')}
      renderItem={({ item }) => <CityRow city={item} onPress={() => chooseCity(item)} />}
      keyboardShouldPersistTaps="handled"
      {...dragClosesKeyboardProps}
      contentContainerStyle={[page, styles.list, { paddingBottom: bottom + 32 }]}
      ListHeaderComponent={
        <View style={styles.head}>
          {header}
          {lead && <Text style={[text.title, styles.lead]}>{lead}</Text>}
          <Button
            icon="locate"
            label={t(locating === 'busy' ? 'location.finding' : 'firstRun.place.useMine')}
            busy={locating === 'busy'}
            disabled={choosing}
            onPress={locate}
          />
          <NotFound status={locating} />
          <Text style={[text.body, styles.or]}>{t('location.orSearch')}</Text>
          <SearchField
            label={t('location.search')}
            query={search}
            onQuery={setSearch}
            autoCapitalize="words"
          />
          <Text role="heading" style={[text.label, styles.caption]}>
            {t(wanted ? 'city.matching' : 'location.suggested')}
          </Text>
          {!cities && <ActivityIndicator color={color.aqua} />}
        </View>
      }
      ListEmptyComponent={
        cities && (
          <LiveText style={[text.help, styles.empty]}>
            {t(wanted ? 'firstRun.place.none' : 'firstRun.place.zoneNone')}
          </LiveText>
        )
      }
      ListFooterComponent={
        <View style={styles.foot}>
          {typing ? (
            <CoordinateForm disabled={choosing} onPoint={choosePoint} />
          ) : (
            <TextLink label={t('firstRun.place.typeCoords')} onPress={() => setTyping(true)} />
          )}
          <Text style={text.help}>{t('firstRun.place.saved')}</Text>
          <Text style={[text.fine, styles.credit]}>{t('city.credit')}</Text>
        </View>
      }
    />
  );
}

function NotFound({ status }: { status: LocateStatus }) {
  const { t } = useI18n();
  if (status !== 'denied' && status !== 'nofix') return null;
  return (
    <LiveRegion alert>
      <Text style={[text.body, { color: color.error }]}>
        {t(status === 'denied' ? 'firstRun.place.deniedOpen' : 'location.failed')}
      </Text>
      {status === 'denied' && <TextLink label={t('firstRun.place.openSettings')} onPress={openPermissions} />}
    </LiveRegion>
  );
}

function citiesFor(index: CityIndex, text: string) {
  return text ? findCities(index, text, ROWS_MAX) : citiesInZone(index, deviceTimeZone(), ROWS_MAX);
}

/** Null until the list has come: in a browser without a network that can take a while. */
function useCityIndex() {
  const [index, setIndex] = useState<CityIndex | null>(null);
  useEffect(() => {
    const read = async () => {
      const found = await openCityIndex();
      if (found.cities.length > 0) setIndex(found);
      else timer = setTimeout(read, READ_AGAIN_MS);
    };
    let timer = setTimeout(read, FIRST_DRAWN_MS);
    return () => clearTimeout(timer);
  }, []);
  return index;
}

const styles = StyleSheet.create({
  list: { paddingTop: 12 },
  head: { gap: 16, paddingBottom: 4 },
  lead: { marginBottom: 4 },
  or: { color: color.cream3, textAlign: 'center' },
  caption: { marginTop: 8, color: color.goldLine },
  empty: { paddingTop: 12 },
  foot: { paddingTop: 12, gap: 16 },
  credit: { textAlign: 'center' },
});
