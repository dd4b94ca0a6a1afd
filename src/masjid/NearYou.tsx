import { router } from 'expo-router';
import { type Ref, useState } from 'react';
import { Pressable, StyleSheet, type TextInput, View } from 'react-native';
import type { MeasureOrigin } from '@/core/masjid/distance';
import type { MasjidFilter } from '@/core/masjid/near-list';
import { nearView } from '@/core/masjid/near-view';
import { Text } from '@/src/platform/text';
import { useView } from '@/src/state/use-view';
import { Chips } from '@/src/ui/controls/Chips';
import { SearchField } from '@/src/ui/controls/SearchField';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { Panel } from '@/src/ui/Panel';
import { text } from '@/src/ui/text-styles';
import { color, radius } from '@/src/ui/theme';
import { openDirectory, useMasjidPack } from './directory';
import { EidNearYou } from './EidNearYou';
import { Heading, Note, onPicture, SlimRow } from './parts';

type Props = {
  origin: MeasureOrigin;
  asking: boolean;
  onUsePhone: () => void;
  query: string;
  onQuery: (query: string) => void;
  field: Ref<TextInput>;
  /** Called when the user begins to search. */
  onSearch: () => void;
};

/** The directory: the masjids around, or those that a search finds. */
export function NearYou({ origin, asking, onUsePhone, query, onQuery, field, onSearch }: Props) {
  const { t } = useI18n();
  const { status, pack } = useMasjidPack();
  const [on, setOn] = useState<MasjidFilter[]>([]);
  const view = useView(
    (now, settings, i18n) => nearView(now, settings, i18n, pack, origin, { query, on }),
    [pack, origin, query, on],
  );
  const name = query.trim();
  /** Stands below the results during a search, as the keyboard leaves little room. */
  const about = (
    <>
      <Note>{view.note}</Note>
      {origin.from !== 'phone' && (
        <SmallButton
          icon="locate"
          kind="quiet"
          label={t('mtab.near.usePhone')}
          busy={asking}
          onPress={onUsePhone}
          style={styles.button}
        />
      )}
    </>
  );
  return (
    <View style={styles.part}>
      {!name && <EidNearYou origin={origin} />}
      <Heading>{view.title}</Heading>
      <SearchField
        ref={field}
        label={t('masjid.search')}
        query={query}
        onQuery={onQuery}
        onFocus={onSearch}
        autoCapitalize="sentences"
      />
      {view.filters.length > 0 && (
        <Chips multi options={view.filters} value={on} onChange={setOn} label={t('mtab.near')} />
      )}
      {!name && about}
      {status === 'loading' && <Note>{t('masjid.pack.loading')}</Note>}
      {status === 'offline' && (
        <>
          <Note>{t('masjid.pack.offline')}</Note>
          <SmallButton
            icon="retry"
            label={t('kit.screen.retry')}
            onPress={openDirectory}
            style={styles.button}
          />
        </>
      )}
      {view.empty !== '' && <Note>{view.empty}</Note>}
      {view.rows.length > 0 && (
        <Panel>
          {view.rows.map(({ id, ...row }) => (
            <SlimRow
              key={id}
              {...row}
              onPress={() => router.push({ pathname: '/masjid-page', params: { id } })}
            />
          ))}
        </Panel>
      )}
      <AddRow onPress={() => router.push({ pathname: '/masjid-add', params: name ? { name } : {} })} />
      {name !== '' && about}
      {view.credit !== '' && <Text style={onPicture}>{view.credit}</Text>}
    </View>
  );
}

function AddRow({ onPress }: { onPress: () => void }) {
  const { t } = useI18n();
  return (
    <Pressable
      role="button"
      aria-label={`${t('masjid.add')}. ${t('masjid.add.help')}`}
      onPress={onPress}
      style={({ pressed }) => [styles.add, pressed && { opacity: 0.7 }]}
    >
      <Icon name="plus" size={22} color={color.aqua} />
      <View style={styles.words}>
        <Text style={text.smallName}>{t('masjid.add')}</Text>
        <Text style={text.detail}>{t('masjid.add.help')}</Text>
      </View>
      <Icon name="chevronRight" size={18} color={color.cream3} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  part: { gap: 14 },
  button: { alignSelf: 'flex-start' },
  add: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingVertical: 14,
    paddingHorizontal: 18,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: color.glassEdge,
    borderRadius: radius.strip,
  },
  words: { flex: 1, gap: 2 },
});
