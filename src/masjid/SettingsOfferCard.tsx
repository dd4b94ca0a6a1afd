import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  masjidSettingsOffer,
  masjidSettingsOfferText,
  withSettingsOffer,
} from '@/core/masjid/settings-offer';
import { civilDateAt } from '@/core/prayer/civil-date';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { stored } from '@/src/state/stored';
import { toast } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';

/** Offers, on one visit of a masjid's page, to work out the user's own times as the masjid does. */
export function SettingsOfferCard({ masjid }: { masjid: string }) {
  const i18n = useI18n();
  const { t } = i18n;
  const answered = stored('velmo.masjid.offerAnswered', masjid);
  const [open, setOpen] = useState(() => answered.read() === '');
  const offer = useView((now, of) => (open ? masjidSettingsOffer(of, now) : null), [open]);
  const shown = offer !== null;
  useEffect(() => {
    if (shown) answered.update(() => civilDateAt(new Date()));
  }, [shown, answered]);
  if (!offer) return null;

  const take = () => {
    if (!settings.update((now) => withSettingsOffer(now, offer))) return;
    setOpen(false);
    toast(t('mtab.offer.taken'), 4000);
  };
  const keep = () => {
    setOpen(false);
    toast(t('mtab.offer.kept'), 4000);
  };
  return (
    <Glass strip testID="masjid.offer" style={styles.card}>
      <Text style={text.name}>{masjidSettingsOfferText(offer, i18n)}</Text>
      <Text style={text.help}>{t('mtab.offer.help')}</Text>
      <View style={styles.buttons}>
        <SmallButton kind="fill" label={t('mtab.offer.take')} onPress={take} />
        <SmallButton kind="quiet" label={t('mtab.offer.keep')} onPress={keep} />
      </View>
    </Glass>
  );
}

const styles = StyleSheet.create({
  card: { gap: 8, padding: 18 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, marginTop: 6 },
});
