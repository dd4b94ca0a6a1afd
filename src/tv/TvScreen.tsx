import { router, useLocalSearchParams } from 'expo-router';
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { migrateSettings } from '@/core/document/migrate';
import { HOUR_MS } from '@/core/numbers';
import { surahName } from '@/core/player/texts';
import type { I18n, PrayerName } from '@/core/text/i18n';
import { type RemoteMessage, sendErrorKey, tvCan } from '@/core/tv/messages';
import { type SentChange, sentMarkKey, waitingFor } from '@/core/tv/sent-changes';
import type { TvView } from '@/core/tv/status';
import { homeActionsOffered, type TvTone, tvLine, tvTakesNow } from '@/core/tv/status';
import { ask } from '@/src/platform/dialog';
import { Text } from '@/src/platform/text';
import { toast } from '@/src/state/toast';
import { tvs } from '@/src/state/tvs';
import { useMinute } from '@/src/ui/clock';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { RowsPage } from '@/src/ui/RowsPage';
import { Help, InfoRow, NavRow, RowGroup } from '@/src/ui/rows';
import { Tap } from '@/src/ui/Tap';
import { Told } from '@/src/ui/Told';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { canWake, launchVelmo, velmoInFront, wakeTv } from './app-on-tv';
import { TvNotFound } from './TvNotFound';
import { outcomeText, useTv } from './use-tv';

const MESSAGE_MS = 6000;
const OPENING_MS = 20_000;
const WAKING_MS = 26_000;
const NO_ANSWER_MS = 10_000;
const OUTCOME_KEPT_MS = HOUR_MS;

/** Where what is sent goes the long way round. */
const PASSES_SERVER: readonly TvTone[] = ['away', 'off', 'never'];

/** Steers one TV. */
export function TvScreen() {
  const { tv, paired } = useLocalSearchParams<{ tv: string; paired?: string }>();
  const view = useTv(tv);
  return view ? <Remote view={view} justPaired={paired !== undefined} /> : <TvNotFound />;
}

function Remote({ view, justPaired }: { view: TvView; justPaired: boolean }) {
  const i18n = useI18n();
  const { t } = i18n;
  const now = useMinute();
  const { pairing, state } = view;
  const { tv, name } = pairing;
  const { tone, text: line } = tvLine(view, now, i18n);
  const on = tvTakesNow(tone);
  const [message, setMessage] = useStatusMessage(justPaired ? t('tvs.pair.done', { name }) : '');
  // The line at the top may be out of sight of what was pressed.
  const showMessage = (text: string, ms = MESSAGE_MS) => {
    setMessage(text, ms);
    toast(text, Math.min(ms, MESSAGE_MS));
  };

  const send = (message: RemoteMessage) => async () =>
    showMessage(outcomeText(await tvs.send(tv, message), i18n));
  const screen = (to: 'home' | 'prayers' | 'quran') => (
    <NavRow
      command
      title={t(`tvs.screen.${to}`)}
      onPress={send({ type: 'screen', screen: to })}
      testID={`tv.screen.${to}`}
    />
  );
  const openVelmo = async () => {
    showMessage(t('tvs.open.opening'), OPENING_MS);
    const inFront = await velmoInFront(pairing);
    if (inFront) return showMessage(t('tvs.onVelmo'));
    if (inFront === false) {
      showMessage('');
      const answer = await ask({
        title: t('tvs.open'),
        message: t('tvs.open.confirm'),
        buttons: [
          { answer: 'no', label: t('tvs.open.cancel'), role: 'cancel' },
          { answer: 'yes', label: t('tvs.open.yes') },
        ],
      });
      if (answer !== 'yes') return;
      showMessage(t('tvs.open.opening'), OPENING_MS);
    }
    showMessage(t((await launchVelmo(pairing)) ? 'tvs.onVelmo' : 'tvs.open.failed'));
  };
  const wake = async () => {
    showMessage(t('tvs.wake.asked'), WAKING_MS);
    if (!(await wakeTv(pairing))) return showMessage(t('tvs.wake.cannot'));
    if (await tvs.answersAtHome(tv)) showMessage(t('tvs.wake.on'));
    else showMessage(t('tvs.wake.noAnswer'), NO_ANSWER_MS);
  };
  const unpair = async () => {
    const answer = await ask({
      title: t('tvs.unpair'),
      message: t('tvs.unpair.help'),
      buttons: [
        { answer: 'no', label: t('tvs.open.cancel'), role: 'cancel' },
        { answer: 'yes', label: t('tvs.unpair'), role: 'destructive' },
      ],
    });
    if (answer !== 'yes') return;
    if (router.canGoBack()) router.back();
    else router.replace('/tvs');
    await tvs.remove(tv);
  };
  // A TV of another version may lack fields, or have them in another form.
  const own = useMemo(() => state && migrateSettings(state.settings), [state]);
  const place = own?.setupComplete ? own.location.label.split(',')[0] : '';

  return (
    <RowsPage title={name} testID="tv">
      <Glass strip style={styles.card}>
        <View style={styles.line}>
          <View style={[styles.dot, on && styles.on]} />
          <Text testID="tv.line" style={[text.name, styles.words]}>
            {line}
          </Text>
        </View>
        {state && on && (
          <Text style={text.help}>
            {[
              t(state.visible === false ? 'tvs.onOther' : 'tvs.onVelmo'),
              state.version && t('tvs.version', { version: state.version }),
            ]
              .filter(Boolean)
              .join(' · ')}
          </Text>
        )}
        {PASSES_SERVER.includes(tone) && <Text style={text.help}>{t('tvs.server.away')}</Text>}
        {own && !own.setupComplete && <Text style={text.help}>{t('tvs.notSetUp')}</Text>}
        {lastOutcome(view.sent, now, i18n) !== '' && (
          <Text style={text.help}>{lastOutcome(view.sent, now, i18n)}</Text>
        )}
        {message !== '' && (
          <Told testID="tv.said" style={[text.body, { color: color.aqua }]}>
            {message}
          </Told>
        )}
      </Glass>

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
      {state?.adhan && on && (
        <RowGroup title={t('tvs.adhan', { prayer: i18n.prayer(state.adhan.prayer as PrayerName) })}>
          <NavRow command title={t('tvs.adhan.stop')} onPress={send({ type: 'adhan', action: 'stop' })} />
        </RowGroup>
      )}

      <RowGroup title={t('tvs.group.quran')}>
        <Recitation view={view} on={on} send={send} />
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
      <RowGroup title={t('tvs.group.tv')}>
        {pairing.ip !== '' && homeActionsOffered(tone) && (
          <NavRow command title={t('tvs.open')} sub={t('tvs.open.help')} onPress={openVelmo} />
        )}
        {canWake && pairing.mac !== '' && homeActionsOffered(tone) && (
          <NavRow
            command
            title={t('tvs.wake')}
            sub={t('tvs.wake.help.home')}
            onPress={wake}
            testID="tv.wake"
          />
        )}
        {tvCan(state, 'adhan-test') && (
          <NavRow
            command
            title={t('tvs.test')}
            sub={t('tvs.test.help')}
            onPress={send({ type: 'adhan', action: 'test' })}
            testID="tv.test"
          />
        )}
        <NavRow
          command
          destructive
          title={t('tvs.unpair')}
          sub={t('tvs.unpair.help')}
          onPress={unpair}
          testID="tv.unpair"
        />
      </RowGroup>
      <View style={styles.foot}>
        <Help>{t('tvs.server.kept')}</Help>
      </View>
    </RowsPage>
  );
}

/** A message that stands for a while; the next one takes its place. */
function useStatusMessage(first: string): [string, (text: string, ms: number) => void] {
  const [said, setSaid] = useState({ text: first, ms: 0 });
  useEffect(() => {
    if (!said.ms) return;
    const timer = setTimeout(() => setSaid({ text: '', ms: 0 }), said.ms);
    return () => clearTimeout(timer);
  }, [said]);
  return [said.text, (text, ms) => setSaid({ text, ms })];
}

type RecitationProps = { view: TvView; on: boolean; send: (message: RemoteMessage) => () => void };

const STEPS: readonly { action: 'prevSurah' | 'prevAyah' | 'nextAyah' | 'nextSurah'; icon: IconName }[] = [
  { action: 'prevSurah', icon: 'prevSurah' },
  { action: 'prevAyah', icon: 'prevAyah' },
  { action: 'nextAyah', icon: 'nextAyah' },
  { action: 'nextSurah', icon: 'nextSurah' },
];

function Recitation({ view, on, send }: RecitationProps) {
  const { t, number } = useI18n();
  const quran = on ? view.state?.quran : undefined;
  const place = quran && { surah: surahName(quran.surah), ayah: number(Math.max(1, quran.ayah)) };
  const step = ({ action, icon }: (typeof STEPS)[number]) => (
    <Tap
      key={action}
      aria-label={t(`player.dock.${action}`)}
      disabled={!quran}
      onPress={send({ type: 'quran', action })}
      style={[styles.step, !quran && { opacity: 0.35 }]}
    >
      <Icon name={icon} size={24} color={color.cream} />
    </Tap>
  );
  return (
    <View style={styles.recitation}>
      <Text testID="tv.recitation" style={text.body}>
        {place ? t(quran.playing ? 'tvs.quran.nowPlaying' : 'tvs.quran.paused', place) : t('tvs.quran.idle')}
      </Text>
      <View style={styles.steps}>
        {STEPS.slice(0, 2).map(step)}
        <Tap
          testID="tv.toggle"
          aria-label={t(quran?.playing ? 'tvs.quran.pause' : 'tvs.quran.play')}
          onPress={send({ type: 'quran', action: 'toggle' })}
          style={styles.play}
        >
          <Icon name={quran?.playing ? 'pause' : 'play'} size={26} color={color.night} />
        </Tap>
        {STEPS.slice(2).map(step)}
      </View>
    </View>
  );
}

function PendingChanges({ view, onMessage }: { view: TvView; onMessage: (text: string) => void }) {
  const { t, number } = useI18n();
  const { sent, waiting, pairing } = view;
  const own = waitingFor(sent);
  const changes = own
    .filter(({ waits }) => waits)
    .flatMap(({ id, what, parts = [what] }) =>
      parts.map((part, at) => ({ id, at, what: part || t('tvs.what.settings') })),
    );
  const earlier = Math.max(0, waiting - own.length);
  const count = changes.length + earlier;
  if (count === 0) return null;
  const cancel = async (id: string, at: number, what: string) => {
    const cancelled = await tvs.cancel(pairing.tv, id, at);
    onMessage(cancelled ? t('tvs.waiting.cancelled', { what }) : t('tvs.waiting.cancelFailed'));
  };
  return (
    <Glass strip style={styles.card}>
      <Text style={text.name}>
        {count === 1 ? t('tvs.waiting.one') : t('tvs.waiting.other', { count: number(count) })}
      </Text>
      {changes.map(({ id, at, what }) => (
        <View key={`${id} ${at}`} style={styles.line}>
          <Text style={[text.body, styles.words]}>{what}</Text>
          <SmallButton
            kind="quiet"
            testID="tv.cancel"
            label={t('tvs.waiting.cancel')}
            spoken={`${t('tvs.waiting.cancel')}: ${what}`}
            onPress={() => cancel(id, at, what)}
          />
        </View>
      ))}
      {Array.from({ length: earlier }, (_, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: nothing more is known of them
        <Text key={at} style={text.body}>
          {t('tvs.waiting.earlier')}
        </Text>
      ))}
      <Text style={text.help}>{t('tvs.waiting.help')}</Text>
    </Glass>
  );
}

function lastOutcome(sent: readonly SentChange[], now: Date, { t }: I18n): string {
  const last = sent.findLast(({ status }) => status !== 'waiting');
  if (!last || last.status === 'done' || last.status === 'cancelled') return '';
  if (now.getTime() - last.at >= OUTCOME_KEPT_MS) return '';
  const outcome = t('tvs.outcome.last', { outcome: t(sentMarkKey(last)) });
  return last.status === 'failed' ? `${outcome} · ${t(sendErrorKey(last.error))}` : outcome;
}

const styles = StyleSheet.create({
  card: { marginTop: 16, padding: 18, gap: 8 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  words: { flex: 1 },
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: color.glassEdge },
  on: { backgroundColor: color.aqua },
  recitation: { paddingVertical: 14, paddingHorizontal: 18, gap: 14 },
  foot: { marginTop: 20 },
  steps: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  step: { width: 52, height: 52, alignItems: 'center', justifyContent: 'center' },
  play: {
    width: 60,
    height: 60,
    borderRadius: 30,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: color.aqua,
  },
});
