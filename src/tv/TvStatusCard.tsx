import { StyleSheet, View } from 'react-native';
import { HOUR_MS } from '@/core/numbers';
import type { SentChange } from '@/core/tv/sent-changes';
import { type TvTone, type TvView, tvLine, tvTakesNow } from '@/core/tv/status';
import { sentChangeText } from '@/core/tv/texts';
import { Text } from '@/src/platform/text';
import { useMinute } from '@/src/ui/clock';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

const FAILURE_SHOWN_MS = HOUR_MS;

/** What is sent to these TVs goes through the server. */
const THROUGH_SERVER: readonly TvTone[] = ['away', 'off', 'never'];

type Props = { view: TvView; needsSetup: boolean; message: string };

/** Whether a TV can be reached, how its last change went, and the message on what was just done. */
export function TvStatusCard({ view, needsSetup, message }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const now = useMinute();
  const { state, sent } = view;
  const { tone, text: line } = tvLine(view, now, i18n);
  const isOn = tvTakesNow(tone);
  const unfinished = lastUnfinished(sent, now);
  return (
    <Glass strip style={styles.card}>
      <View style={styles.line}>
        <View style={[styles.dot, isOn && styles.on]} />
        <Text testID="tv.line" style={[text.name, styles.status]}>
          {line}
        </Text>
      </View>
      {state && isOn && (
        <Text style={text.help}>
          {[
            t(state.visible === false ? 'tvs.onOther' : 'tvs.onVelmo'),
            state.version && t('tvs.version', { version: state.version }),
          ]
            .filter(Boolean)
            .join(' · ')}
        </Text>
      )}
      {THROUGH_SERVER.includes(tone) && <Text style={text.help}>{t('tvs.server.away')}</Text>}
      {needsSetup && <Text style={text.help}>{t('tvs.notSetUp')}</Text>}
      {unfinished && (
        <Text style={text.help}>{t('tvs.outcome.last', { outcome: sentChangeText(unfinished, i18n) })}</Text>
      )}
      {message !== '' && (
        <LiveText testID="tv.said" style={[text.body, { color: color.aqua }]}>
          {message}
        </LiveText>
      )}
    </Glass>
  );
}

/** The last change that left the mailbox, unless the TV applied it, the user cancelled it, or an hour has passed. */
function lastUnfinished(sent: readonly SentChange[], now: Date): SentChange | null {
  const last = sent.findLast(({ status }) => status !== 'waiting');
  if (!last || last.status === 'done' || last.status === 'cancelled') return null;
  return now.getTime() - last.at < FAILURE_SHOWN_MS ? last : null;
}

const styles = StyleSheet.create({
  card: { marginTop: 16, padding: 18, gap: 8 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  status: { flex: 1 },
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: color.glassEdge },
  on: { backgroundColor: color.aqua },
});
