import { router } from 'expo-router';
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import type { MeasureOrigin } from '@/core/masjid/distance';
import { withSavedToday } from '@/core/masjid/follow';
import { forTodayText, yoursView } from '@/core/masjid/your-masjids-view';
import { useFontScale } from '@/src/platform/font-scale';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { Glass } from '@/src/ui/Glass';
import { IslandClear } from '@/src/ui/IslandClear';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { Panel } from '@/src/ui/Panel';
import { text } from '@/src/ui/text-styles';
import { color, radius, restOfLine } from '@/src/ui/theme';
import { clearToday } from './actions';
import { useMasjidPack } from './directory';
import { Heading, Note, SlimRow } from './parts';
import { sendAdded } from './submissions';

const openMasjid = (key: string) => router.push({ pathname: '/masjid-page', params: { key } });

type Props = { origin: MeasureOrigin; onSearch: () => void; onLink: () => void };

/** The masjids that the user follows, or ways to find one. */
export function YourMasjids({ origin, onSearch, onLink }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const { pack } = useMasjidPack();
  const view = useView((now, of, i18n) => yoursView(now, of, i18n, pack, origin), [pack, origin]);
  const { title, own, others } = view;
  return (
    <View style={styles.part}>
      <Heading>{title}</Heading>
      {own ? <OwnCard own={own} /> : <Offers onSearch={onSearch} onLink={onLink} />}
      {others.length > 0 && (
        <Panel>
          {others.map(({ key, today, ...row }) => (
            <SlimRow
              key={key}
              {...row}
              pill={today && { ...today, onPress: () => turnToday(key, row.name, today.on) }}
              onPress={() => openMasjid(key)}
            />
          ))}
        </Panel>
      )}
    </View>
  );

  function turnToday(key: string, name: string, on: boolean) {
    if (on) {
      if (clearToday()) toast(t('mtab.forToday.back'));
      return;
    }
    if (!settings.update((now) => withSavedToday(now, key, new Date()))) return;
    toast(forTodayText(settings.read(), name, i18n));
  }
}

function OwnCard({ own }: { own: NonNullable<ReturnType<typeof yoursView>['own']> }) {
  const { t } = useI18n();
  const [sent, setSent] = useState<boolean | null>(null);
  const send = async () => {
    setSent(null);
    setSent(await sendAdded());
  };
  return (
    <>
      <Pressable
        testID="masjid.default"
        role="button"
        aria-label={own.label}
        onPress={() => openMasjid(own.key)}
        style={({ pressed }) => pressed && { opacity: 0.85 }}
      >
        <Glass strip style={styles.card}>
          <View style={styles.head}>
            <Text style={[text.title, restOfLine]}>{own.name}</Text>
            <Text style={styles.badge}>{own.badge}</Text>
          </View>
          {own.place !== '' && <Text style={text.help}>{own.place}</Text>}
          <Text style={[text.figure, styles.lead]}>{own.lead}</Text>
          {own.source && (
            <Text style={[text.fine, own.source.tone === 'amber' && { color: color.gold }]}>
              {own.source.text}
            </Text>
          )}
          {own.away !== '' && (
            <Text testID="masjid.default.away" style={[text.detail, { color: color.gold }]}>
              {own.away}
            </Text>
          )}
        </Glass>
      </Pressable>
      {own.unsent && <Button outlined icon="send" label={t('masjid.added.send')} onPress={send} />}
      {sent && <Note>{t('masjid.added.sent')}</Note>}
      {sent === false && own.unsent && <Note>{t('masjid.added.sendFailed')}</Note>}
    </>
  );
}

function Offers({ onSearch, onLink }: Pick<Props, 'onSearch' | 'onLink'>) {
  const { t } = useI18n();
  const addWith = (focus: string) => () => router.push({ pathname: '/masjid-add', params: { focus } });
  return (
    <>
      <IslandClear testID="masjid.help.clear">
        <Text style={text.lead}>{t('mtab.empty.lead')}</Text>
      </IslandClear>
      <View testID="masjid.offers" style={styles.offers}>
        <Offer icon="mapPin" name="near" onPress={onSearch} />
        <Offer icon="globe" name="link" onPress={onLink} />
        <Offer icon="edit" name="type" onPress={addWith('times')} />
        <Offer icon="camera" name="photo" onPress={addWith('photo')} />
      </View>
    </>
  );
}

type OfferProps = { icon: IconName; name: 'near' | 'link' | 'type' | 'photo'; onPress: () => void };

function Offer({ icon, name, onPress }: OfferProps) {
  const { t } = useI18n();
  const title = t(`mtab.offer.${name}`);
  const sub = t(`mtab.offer.${name}.sub`);
  const beside = useFontScale() < 1.5;
  return (
    <Pressable
      role="button"
      aria-label={`${title}. ${sub}`}
      onPress={onPress}
      style={({ pressed }) => [
        styles.offer,
        beside && styles.beside,
        pressed && { backgroundColor: color.glassHighlight },
      ]}
    >
      <Icon name={icon} size={22} color={color.aqua} />
      <Text style={text.smallName}>{title}</Text>
      <Text style={text.help}>{sub}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  part: { gap: 14 },
  card: { gap: 6, paddingVertical: 18, paddingHorizontal: 20 },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 12 },
  badge: { ...text.label, color: color.gold },
  lead: { marginTop: 4 },
  offers: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  offer: {
    flexGrow: 1,
    flexBasis: '100%',
    gap: 4,
    padding: 16,
    borderWidth: 1,
    borderColor: color.glassEdge,
    borderRadius: radius.strip,
    backgroundColor: color.glass,
  },
  beside: { flexBasis: 150 },
});
