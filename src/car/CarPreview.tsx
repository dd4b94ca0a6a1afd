import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { clock } from '@/core/player/texts';
import { HIDDEN_ROWS } from '@/core/settings/screens';
import type { Car, CarBrowseItem, CarControl, CarPlayerState } from '@/src/platform/car.types';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { SearchField } from '@/src/ui/controls/SearchField';
import { TextLink } from '@/src/ui/controls/TextLink';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { page } from '@/src/ui/page';
import { FailedLine, InfoRow, LeadText, NavRow, RowGroup } from '@/src/ui/rows';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { useOnChange } from '@/src/ui/use-on-change';

type Folder = { id: string; title: string };

/** Lets the user browse, search and play as on the screen of a car. */
export function CarPreview({ car }: { car: Car }) {
  const { t } = useI18n();
  const { bottom } = useSafeAreaInsets();
  const [path, setPath] = useState<Folder[]>([{ id: 'root', title: t('car.app') }]);
  const [query, setQuery] = useState('');
  const [failure, setFailure] = useState('');
  const search = query.trim();
  const folder = path[path.length - 1];
  const above = path[path.length - 2];
  const items = useCarItems(() => car.browse(folder.id), folder.id, setFailure) ?? [];
  const found = useCarItems(search ? () => car.search(search) : null, search, setFailure);

  const attempt = (call: Promise<void>) => void call.catch((error) => setFailure(reasonOf(error)));
  const open = (item: CarBrowseItem) =>
    item.browsable ? setPath([...path, item]) : attempt(car.play(item.id));

  return (
    <ScrollView
      testID="car"
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={[page, styles.content, { paddingBottom: 32 + bottom }]}
    >
      <LeadText>{t('car.help')}</LeadText>
      <PlayerCard car={car} control={(what) => attempt(car.control(what))} />
      <SearchField label={t('car.search')} query={query} onQuery={setQuery} />
      {found && (
        <RowGroup testID="car.found">
          {found.length ? (
            found.map((item) => <ItemRow key={item.id} item={item} open={open} />)
          ) : (
            <InfoRow title={t('car.search.none')} />
          )}
        </RowGroup>
      )}
      <RowGroup title={path.map(({ title }) => title).join(' › ')} testID="car.folder">
        {above && (
          <NavRow title={t('car.up', { folder: above.title })} onPress={() => setPath(path.slice(0, -1))} />
        )}
        {items.map((item, n) => (
          <View key={item.id}>
            {item.group && item.group !== items[n - 1]?.group && (
              <Text role="heading" aria-level={3} style={styles.group}>
                {item.group}
              </Text>
            )}
            <ItemRow item={item} open={open} />
          </View>
        ))}
      </RowGroup>
      {failure !== '' && <FailedLine text={failure} />}
    </ScrollView>
  );
}

const reasonOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

function ItemRow({ item, open }: { item: CarBrowseItem; open: (item: CarBrowseItem) => void }) {
  const { title, subtitle, browsable, playable } = item;
  const words = { title, sub: subtitle || undefined };
  if (!browsable && !playable) return <InfoRow {...words} />;
  return <NavRow {...words} value={playable ? '▶' : undefined} onPress={() => open(item)} />;
}

/** Loads the car's items for a folder or a search, which `question` names. Null until they are here. */
function useCarItems(ask: (() => Promise<string>) | null, question: string, fail: (text: string) => void) {
  const [list, setList] = useState<{ of: string; items: CarBrowseItem[] } | null>(null);
  useOnChange([question], () => {
    let live = true;
    ask?.()
      .then((answer) => live && setList({ of: question, items: JSON.parse(answer) }))
      .catch((error) => live && fail(reasonOf(error)));
    return () => {
      live = false;
    };
  });
  return ask && list?.of === question ? list.items : null;
}

const ASK_EVERY_MS = 1000;

function usePlayerState(car: Car): CarPlayerState | null {
  const [state, setState] = useState<CarPlayerState | null>(null);
  useEffect(() => {
    let live = true;
    const refresh = () =>
      car.state().then(
        (answer) => live && setState(JSON.parse(answer)),
        () => {}, // asked again in a second
      );
    refresh();
    const timer = setInterval(refresh, ASK_EVERY_MS);
    return () => {
      live = false;
      clearInterval(timer);
    };
  }, [car]);
  return state;
}

const TEST_SECONDS = 40;

function PlayerCard({ car, control }: { car: Car; control: (what: CarControl) => void }) {
  const { t, number } = useI18n();
  const state = usePlayerState(car);
  const inCar = settings.use(({ adhan }) => adhan.inCar);
  const [tested, setTested] = useState('');
  if (!state?.id) {
    return (
      <RowGroup title={t('car.title')}>
        <InfoRow title={t('car.nothing')} />
      </RowGroup>
    );
  }
  const { title, subtitle, artist, positionMs, durationMs, queue, playing } = state;
  const times = `${clock(positionMs)} / ${clock(durationMs)}`;
  const test = () => {
    const name = t('car.adhan', { prayer: t('car.adhanTest.name') });
    const armed = inCar && car.testAdhan(TEST_SECONDS, name);
    const seconds = number(TEST_SECONDS);
    setTested(armed ? t('car.adhanTest.armed', { seconds }) : t('car.adhanTest.off'));
  };
  const buttons: [CarControl, IconName, string][] = [
    ['prevSurah', 'prevSurah', t('car.prevSurah')],
    ['prevAyah', 'prevAyah', t('car.prevAyah')],
    ['toggle', playing ? 'pause' : 'play', t(playing ? 'hint.pause' : 'hint.play')],
    ['nextAyah', 'nextAyah', t('car.nextAyah')],
    ['nextSurah', 'nextSurah', t('car.nextSurah')],
  ];
  return (
    <Glass style={styles.player} testID="car.player">
      <Text role="heading" aria-level={2} style={text.cardTitle}>
        {title}
      </Text>
      <Text style={text.body}>{subtitle || artist}</Text>
      <Text style={text.detail}>{queue > 1 ? `${times} · ${number(queue)}` : times}</Text>
      <View style={styles.buttons}>
        {buttons.map(([what, icon, label]) => (
          <Tap
            key={what}
            aria-label={label}
            onPress={() => control(what)}
            style={[styles.button, what === 'toggle' && styles.large]}
            pressedStyle={{ opacity: 0.6 }}
          >
            <Icon name={icon} size={what === 'toggle' ? 28 : 22} color={color.cream} />
          </Tap>
        ))}
      </View>
      <View style={styles.links}>
        <TextLink label={t('car.stop')} onPress={() => control('stop')} />
        {!HIDDEN_ROWS.has('adhanInCar') && <TextLink label={t('car.adhanTest')} onPress={test} />}
      </View>
      {tested !== '' && <Text style={text.help}>{tested}</Text>}
    </Glass>
  );
}

const round = (side: number) => ({ width: side, height: side, borderRadius: side / 2 });

const styles = StyleSheet.create({
  content: { paddingHorizontal: 20, paddingTop: 8, gap: 18 },
  group: { ...text.label, paddingHorizontal: 16, paddingTop: 14 },
  player: { padding: 18, gap: 6 },
  buttons: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-evenly', marginVertical: 8 },
  button: { ...round(44), alignItems: 'center', justifyContent: 'center' },
  large: { ...round(56), borderWidth: 1, borderColor: color.glassEdge },
  links: { flexDirection: 'row', justifyContent: 'space-between', flexWrap: 'wrap', gap: 8 },
});
