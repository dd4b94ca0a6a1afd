import { router, useLocalSearchParams } from 'expo-router';
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { migrateSettings } from '@/core/document/migrate';
import type { PrayerName } from '@/core/text/i18n';
import type { RemoteMessage } from '@/core/tv/messages';
import { type TvView, tvTakesNow, tvTone } from '@/core/tv/status';
import { sendResultText } from '@/core/tv/texts';
import { tvs } from '@/src/state/tvs';
import { useMinute } from '@/src/ui/clock';
import { useI18n } from '@/src/ui/i18n';
import { RowsPage } from '@/src/ui/RowsPage';
import { HelpText, InfoRow, NavRow, RowGroup } from '@/src/ui/rows';
import { PendingChanges } from './PendingChanges';
import { RecitationControls } from './RecitationControls';
import { TvDeviceRows } from './TvDeviceRows';
import { TvNotFound } from './TvNotFound';
import { TvStatusCard } from './TvStatusCard';
import { useStatusMessage } from './use-status-message';
import { useTv } from './use-tv';

/** The remote control of one TV. */
export function TvScreen() {
  const { tv, paired } = useLocalSearchParams<{ tv: string; paired?: string }>();
  const view = useTv(tv);
  if (!view) return <TvNotFound />;
  return <Remote key={`${tv}${paired}`} view={view} justPaired={paired !== undefined} />;
}

function Remote({ view, justPaired }: { view: TvView; justPaired: boolean }) {
  const i18n = useI18n();
  const { t } = i18n;
  const now = useMinute();
  const { pairing, state } = view;
  const { tv, name } = pairing;
  const tone = tvTone(view, now);
  const isOn = tvTakesNow(tone);
  const [message, showMessage] = useStatusMessage(justPaired ? t('tvs.pair.done', { name }) : '');

  const send = (message: RemoteMessage) => async () =>
    showMessage(sendResultText(await tvs.send(tv, message), i18n));
  const screen = (to: 'home' | 'prayers' | 'quran') => (
    <NavRow
      command
      title={t(`tvs.screen.${to}`)}
      onPress={send({ type: 'screen', screen: to })}
      testID={`tv.screen.${to}`}
    />
  );
  // A TV of another version may lack fields, or store them in another form.
  const settings = useMemo(() => state && migrateSettings(state.settings), [state]);
  const place = settings?.setupComplete ? settings.location.label.split(',')[0] : '';

  return (
    <RowsPage title={name} testID="tv">
      <TvStatusCard view={view} needsSetup={settings?.setupComplete === false} message={message} />

      {tone === 'forgotten' && (
        <RowGroup>
          <NavRow
            title={t('tvs.pair')}
            sub={t('tvs.failed.notPaired')}
            onPress={() => router.push('/tvs/pair')}
          />
        </RowGroup>
      )}
      <PendingChanges view={view} onMessage={showMessage} />
      {state?.adhan && isOn && (
        <RowGroup title={t('tvs.adhan', { prayer: i18n.prayer(state.adhan.prayer as PrayerName) })}>
          <NavRow command title={t('tvs.adhan.stop')} onPress={send({ type: 'adhan', action: 'stop' })} />
        </RowGroup>
      )}

      <RowGroup title={t('tvs.group.quran')}>
        <RecitationControls quran={isOn ? state?.quran : undefined} send={send} />
        <NavRow
          title={t('tvs.quran.choose')}
          onPress={() => router.push({ pathname: '/tvs/surah', params: { tv } })}
          testID="tv.surah"
        />
        <NavRow command title={t('tvs.quran.stop')} onPress={send({ type: 'quran', action: 'stop' })} />
      </RowGroup>
      <RowGroup title={t('tvs.group.screen')}>
        {screen('home')}
        {screen('prayers')}
        {screen('quran')}
      </RowGroup>
      <RowGroup title={t('tvs.group.settings')}>
        <InfoRow title={t('tvs.ownPlace')} sub={t('tvs.ownPlace.help')} value={place} />
        <NavRow
          title={t('tvs.settings.send')}
          sub={t('tvs.settings.send.help')}
          onPress={() => router.push({ pathname: '/tvs/send', params: { tv } })}
          testID="tv.send"
        />
        <NavRow
          title={t('tvs.set.title')}
          sub={t('tvs.set.row.help')}
          onPress={() => router.push({ pathname: '/tvs/settings', params: { tv } })}
          testID="tv.settings"
        />
      </RowGroup>
      <TvDeviceRows
        view={view}
        tone={tone}
        testAdhan={send({ type: 'adhan', action: 'test' })}
        showMessage={showMessage}
      />
      <View style={styles.foot}>
        <HelpText>{t('tvs.server.kept')}</HelpText>
      </View>
    </RowsPage>
  );
}

const styles = StyleSheet.create({ foot: { marginTop: 20 } });
