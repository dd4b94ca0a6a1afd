import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { ActivityIndicator, FlatList, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type CityIndex, citiesInZone } from '@/core/places/cities';
import { findCities } from '@/core/places/near-spelling';
import { deviceTimeZone } from '@/core/prayer/civil-date';
import { CityRow } from '@/src/places/CityRow';
import { CoordinateForm } from '@/src/places/CoordinateForm';
import { openCities } from '@/src/places/cities';
import { type LocateStatus, type PlaceChosen, useChoice } from '@/src/places/use-choice';
import { openPhoneSettings } from '@/src/platform/links';
import { Text } from '@/src/platform/text';
import { Button } from '@/src/ui/controls/Button';
import { TextField } from '@/src/ui/controls/TextField';
import { TextLink } from '@/src/ui/controls/TextLink';
import { useI18n } from '@/src/ui/i18n';
import { useSides } from '@/src/ui/layout';
import { PAGE_WIDTH } from '@/src/ui/page';
import { color, font } from '@/src/ui/theme';

type Props = {
  /** Stores the place. Until it is done no other can be chosen. */
  onChosen: PlaceChosen;
  header?: ReactNode;
  lead?: string;
};

const ROWS_MAX = 50;
/** Lets the page show before the long list of cities is read. */
const FIRST_DRAWN_MS = 50;

export function PlacePicker({ onChosen, header, lead }: Props) {
  const { t } = useI18n();
  const { bottom } = useSafeAreaInsets();
  const { column } = useSides();
  const { choosing, locating, chooseCity, choosePoint, locate } = useChoice(onChosen);
  const [search, setSearch] = useState('');
  const [typing, setTyping] = useState(false);
  const index = useCityIndex();
  const text = search.trim();
  const cities = useMemo(() => index && citiesFor(index, text), [index, text]);
  const typeCoordinates = !typing && (
    <TextLink label={t('firstRun.place.typeCoords')} onPress={() => setTyping(true)} />
  );

  return (
    <FlatList
      data={cities ?? []}
      keyExtractor={({ name, region, country }, at) => [name, region, country, at].join('|')}
      renderItem={({ item }) => <CityRow city={item} onPress={() => chooseCity(item)} />}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
      contentContainerStyle={[
        styles.list,
        {
          paddingBottom: bottom + 32,
          paddingLeft: column.left + GUTTER,
          paddingRight: column.right + GUTTER,
        },
      ]}
      ListHeaderComponent={
        <View style={styles.head}>
          {header}
          {lead && <Text style={styles.lead}>{lead}</Text>}
          <Button
            icon="locate"
            label={t(locating === 'busy' ? 'location.finding' : 'firstRun.place.useMine')}
            busy={locating === 'busy'}
            disabled={choosing}
            onPress={locate}
          />
          <NotFound status={locating} />
          <Text style={styles.or}>{t('location.orSearch')}</Text>
          <TextField
            icon="search"
            label={t('location.search')}
            value={search}
            onChangeText={setSearch}
            autoCorrect={false}
            autoCapitalize="words"
            returnKeyType="search"
          />
          <Text role="heading" style={styles.caption}>
            {t(text ? 'city.matching' : 'location.suggested')}
          </Text>
          {!cities && <ActivityIndicator color={color.aqua} />}
        </View>
      }
      ListEmptyComponent={
        cities && (
          <View style={styles.empty}>
            <Text style={styles.note}>{t(text ? 'firstRun.place.none' : 'firstRun.place.zoneNone')}</Text>
            {typeCoordinates}
          </View>
        )
      }
      ListFooterComponent={
        <View style={styles.foot}>
          {typing && <CoordinateForm disabled={choosing} onPoint={choosePoint} />}
          {cities && cities.length > 0 && typeCoordinates}
          <Text style={styles.note}>{t('firstRun.place.saved')}</Text>
          <Text style={styles.credit}>{t('city.credit')}</Text>
        </View>
      }
    />
  );
}

function NotFound({ status }: { status: LocateStatus }) {
  const { t } = useI18n();
  if (status !== 'denied' && status !== 'nofix') return null;
  return (
    <View role="alert">
      <Text style={styles.error}>
        {t(status === 'denied' ? 'firstRun.place.deniedOpen' : 'location.failed')}
      </Text>
      {status === 'denied' && (
        <TextLink
          label={t('firstRun.place.openSettings')}
          onPress={() => void openPhoneSettings().catch(() => undefined)}
        />
      )}
    </View>
  );
}

function citiesFor(index: CityIndex, text: string) {
  return text ? findCities(index, text, ROWS_MAX) : citiesInZone(index, deviceTimeZone(), ROWS_MAX);
}

function useCityIndex() {
  const [index, setIndex] = useState<CityIndex | null>(null);
  useEffect(() => {
    const timer = setTimeout(() => void openCities().then(setIndex), FIRST_DRAWN_MS);
    return () => clearTimeout(timer);
  }, []);
  return index;
}

const GUTTER = 20;

const styles = StyleSheet.create({
  list: { width: '100%', maxWidth: PAGE_WIDTH, alignSelf: 'center', paddingTop: 12 },
  head: { gap: 16, paddingBottom: 4 },
  lead: { fontFamily: font.title, fontSize: 27, lineHeight: 33, color: color.cream, marginBottom: 4 },
  or: { fontFamily: font.text, fontSize: 16, lineHeight: 22, color: color.cream3, textAlign: 'center' },
  caption: {
    marginTop: 8,
    fontFamily: font.caps,
    fontSize: 12,
    lineHeight: 18,
    letterSpacing: 1.5,
    textTransform: 'uppercase',
    color: color.goldLine,
  },
  empty: { paddingVertical: 12, gap: 8 },
  foot: { paddingTop: 20, gap: 16 },
  note: { fontFamily: font.text, fontSize: 16, lineHeight: 23, color: color.cream2 },
  error: { fontFamily: font.text, fontSize: 16, lineHeight: 23, color: color.error },
  credit: { fontFamily: font.ui, fontSize: 13, lineHeight: 18, color: color.cream3, textAlign: 'center' },
});
