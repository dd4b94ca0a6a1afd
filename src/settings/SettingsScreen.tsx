import { router } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { masjidName } from '@/core/masjid/in-force';
import { type SettingsTabRow, settingsGroups } from '@/core/settings/tab';
import { CalcSheet } from '@/src/home/CalcSheet';
import { Text } from '@/src/platform/text';
import { useBottomSpace } from '@/src/player/mini-room';
import { Scene } from '@/src/stage/Scene';
import { useBarScrim } from '@/src/state/bar-scrim';
import { openPlace } from '@/src/state/openers';
import { tvs } from '@/src/state/tvs';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { usePageStyle } from '@/src/ui/layout';
import { NavRow, RowGroup } from '@/src/ui/rows';
import { StatusShade, useScrolled, withShade } from '@/src/ui/StatusShade';
import { text } from '@/src/ui/text-styles';
import { UserTextSize } from '@/src/ui/UserTextSize';
import { StatusCard } from './StatusCard';

export function SettingsScreen() {
  const { t } = useI18n();
  const groups = useView((now, settings, i18n) => settingsGroups(settings, i18n, now));
  const masjid = useView((now, settings) => (settings.setupComplete ? masjidName(settings, now) : ''));
  const { top, bottom } = useSafeAreaInsets();
  const page = usePageStyle();
  const space = useBottomSpace();
  const shade = useScrolled();
  const scroll = withShade(useBarScrim(), shade.onScroll);
  const [calcOpen, setCalcOpen] = useState(false);

  const open = (way: SettingsTabRow['open']) => {
    if ('screen' in way) router.push({ pathname: '/settings/[section]', params: { section: way.screen } });
    else if ('route' in way) router.push(way.route);
    else if ('place' in way) openPlace(way.place);
    else setCalcOpen(true);
  };
  return (
    <View testID="settings" style={styles.screen}>
      <Scene dim />
      <ScrollView
        testID="settings.scroll"
        {...scroll}
        contentContainerStyle={[page, { paddingTop: top + 8, paddingBottom: bottom + space }]}
      >
        <UserTextSize>
          <Text role="heading" aria-level={1} style={[text.tab, styles.title]}>
            {t('tab.settings')}
          </Text>
          <StatusCard />
          <TvsRow />
          {groups.map(({ id, title, rows }) => (
            <RowGroup key={id} title={title} testID={`settings.group.${id}`}>
              {rows.map((row) => (
                <NavRow
                  key={row.id}
                  icon={row.icon}
                  title={row.label}
                  sub={row.sub}
                  onPress={() => open(row.open)}
                  testID={`settings.row.${row.id}`}
                />
              ))}
            </RowGroup>
          ))}
        </UserTextSize>
      </ScrollView>
      <StatusShade on={shade.on} />
      <CalcSheet open={calcOpen} onClose={() => setCalcOpen(false)} masjid={masjid} />
    </View>
  );
}

function TvsRow() {
  const { t } = useI18n();
  const names = tvs.use((known) =>
    known
      .pairings()
      .map(({ name }) => name)
      .filter(Boolean)
      .join(' · '),
  );
  return (
    <RowGroup>
      <NavRow
        icon="tv"
        title={t('tvs.title')}
        sub={names ? t('more.tvs.names', { names }) : t('more.tvs.none')}
        onPress={() => router.push('/tvs')}
        testID="settings.tvs"
      />
    </RowGroup>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  title: { marginTop: 8 },
});
