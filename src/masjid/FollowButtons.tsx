import { StyleSheet, View } from 'react-native';
import { hasMasjid } from '@/core/document/masjid';
import { withSavedToday } from '@/core/masjid/follow';
import type { PageTarget } from '@/core/masjid/page-target';
import { withDefaultFromSaved } from '@/core/masjid/saved';
import { forTodayText } from '@/core/masjid/your-masjids-view';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { clearToday, type useMasjidActions } from './actions';

type FollowButtonsProps = { target: PageTarget; actions: ReturnType<typeof useMasjidActions> };

/** Follows the masjid for good or for today. At the top of the page, as most users open it for that. */
export function FollowButtons({ target, actions }: FollowButtonsProps) {
  const i18n = useI18n();
  const { t } = i18n;
  const hasOwn = settings.use(hasMasjid);
  const { kind, key, name, entry, isToday, point } = target;
  const saved = kind === 'saved';
  if (!saved && !entry && !isToday) return null;
  return (
    <View style={styles.choices}>
      {(saved || entry) && (
        <Button label={t('masjid.makeMine')} busy={actions.busy} onPress={makeMine} style={styles.choice} />
      )}
      {isToday && (
        <Button
          outlined
          label={t(hasOwn ? 'mtab.page.backDefault' : 'masjid.useNone')}
          onPress={clearToday}
          style={styles.choice}
        />
      )}
      {!isToday && point && (
        <Button
          outlined
          label={t(saved ? 'mtab.page.useToday' : 'mtab.page.justToday')}
          disabled={actions.busy}
          onPress={forToday}
          style={styles.choice}
        />
      )}
    </View>
  );

  function makeMine() {
    const done = saved
      ? settings.update((now) => withDefaultFromSaved(now, key, new Date()))
      : entry && actions.makeDefault(entry);
    if (done) toast(t('masjid.picked', { name }));
  }

  function forToday() {
    const done = saved
      ? settings.update((now) => withSavedToday(now, key, new Date(), entry))
      : entry && actions.followToday(entry);
    if (done) toast(forTodayText(settings.read(), name, i18n));
  }
}

const styles = StyleSheet.create({
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  choice: { flexGrow: 1, flexBasis: 240 },
});
