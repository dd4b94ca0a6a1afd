import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { chooseEidSessionIn, masjidEidView } from '@/core/companion/eid';
import type { Settings } from '@/core/document/document';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { EidEditor } from './EidEditor';
import { EidPrayers } from './EidPrayers';
import { Heading } from './parts';

type Props = {
  /** The settings as if the masjid of the page were the user's; null while nothing is known of it. */
  doc: Settings | null;
  name: string;
  /** For which masjid the user can choose a prayer here, or null. */
  choose: 'default' | 'today' | null;
  edit: boolean;
};

/** The Eid on a masjid's page. */
export function MasjidEidCard({ doc, name, choose, edit }: Props) {
  const { t } = useI18n();
  const [editing, setEditing] = useState(false);
  const view = useView((now, _, i18n) => doc && masjidEidView(doc, name, now, i18n), [doc, name]);
  if (!view && !edit) return null;
  const has = view !== null && view.sessions.length > 0;
  const chosen = (index: number) =>
    settings.update((now) => chooseEidSessionIn(now, choose === 'today', index));
  return (
    <View testID="masjid.eid" style={styles.part}>
      <Heading gold={Boolean(view?.ahead)}>{view?.heading ?? t('eid.prayers')}</Heading>
      <Glass strip style={styles.card}>
        {view?.title && <Text style={text.cardTitle}>{view.title}</Text>}
        {view ? (
          <EidPrayers view={view} onChoose={choose ? chosen : undefined} />
        ) : (
          <Text style={text.help}>{t('eid.none', { masjid: name || t('eid.yourMasjid') })}</Text>
        )}
        {edit && (
          <SmallButton
            kind="quiet"
            icon={has ? 'edit' : 'plus'}
            label={t(has ? 'eid.edit.change' : 'eid.edit.add')}
            onPress={() => setEditing(true)}
            style={styles.edit}
          />
        )}
      </Glass>
      {edit && <EidEditor open={editing} name={name} onClose={() => setEditing(false)} />}
    </View>
  );
}

const styles = StyleSheet.create({
  part: { gap: 12 },
  card: { gap: 12, padding: 18 },
  edit: { alignSelf: 'flex-start' },
});
