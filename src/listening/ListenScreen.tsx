import { router } from 'expo-router';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { logText } from '@/core/document/log';
import { AHEAD, engineFigures, type FreeView, freeView } from '@/core/listening/free-view';
import type { ListenerState } from '@/core/listening/listener-state';
import { paramsFor } from '@/core/reader/params';
import { share } from '@/src/platform/share';
import { Text } from '@/src/platform/text';
import { useQuranFonts } from '@/src/quran/fonts';
import { tokenRuns } from '@/src/quran/script-text';
import { quranText, useLayers } from '@/src/quran/text';
import { Scene } from '@/src/stage/Scene';
import { openReader } from '@/src/state/openers';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { TextLink } from '@/src/ui/controls/TextLink';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { usePageStyle } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';
import { getModelAgain, type ListenerEngine, useListenerEngine } from './listener-engine';
import { MicrophoneNote } from './MicrophoneNote';
import { ModelCard } from './ModelCard';
import { MushafText } from './MushafText';
import { useListenerModel } from './model';
import { useStartListening } from './use-start-listening';

/** How many of the last sounds are shown. */
const TAIL = 120;

/** Follows any recitation that the phone hears, and shows where it is. */
export function ListenScreen() {
  const { t } = useI18n();
  const { bottom } = useSafeAreaInsets();
  const page = usePageStyle();
  const engine = useListenerEngine();
  const present = useListenerModel().phase === 'present';
  return (
    <View style={styles.screen}>
      <Scene dim />
      <ScrollView contentContainerStyle={[page, styles.content, { paddingBottom: 32 + bottom }]}>
        {present ? (
          <Following engine={engine} />
        ) : (
          <>
            <Text style={text.lead}>{t('hifzR2.listen.help')}</Text>
            <ModelCard />
          </>
        )}
        <TextLink
          label={t('hifzR2.listen.settings')}
          onPress={() => router.push({ pathname: '/settings/[section]', params: { section: 'listener' } })}
        />
        <Text style={text.fine}>{t('listen.disclaimer')}</Text>
        {present && (
          <TextLink
            label={`${t('more.log')} · ${t('log.share')}`}
            onPress={() => void share.text(logText(), t('more.log'))}
          />
        )}
        <Text style={text.fine}>{t('listen.credit')}</Text>
      </ScrollView>
    </View>
  );
}

function Following({ engine }: { engine: ListenerEngine }) {
  const i18n = useI18n();
  const { t } = i18n;
  useLayers(['ar', 'ar-madinah']);
  const state = engine.use();
  const { stallSeconds, showEngine } = settings.use(({ listener }) => listener);
  const { start, starting, denied } = useStartListening(engine);
  const view = freeView(state, quranText, i18n);
  const { place, prompt } = view;
  const listening = state.phase === 'listening';
  const busy = starting || state.phase === 'loading' || state.phase === 'stopping';

  const open = async () => {
    if (!place) return;
    await engine.stop();
    openReader(paramsFor(place, false, 'listening'));
  };
  const tint = prompt && (prompt.grave ? color.error : color.gold);
  return (
    <>
      <Glass style={[styles.card, tint && { borderColor: tint }]} testID="listen.panel">
        <View style={styles.status}>
          <LiveText style={[view.status ? text.label : text.body, styles.grow]} testID="listen.status">
            {view.status || t('hifzR2.listen.help')}
          </LiveText>
          {prompt && <Text style={[text.label, { color: tint ?? undefined }]}>{prompt.text}</Text>}
        </View>
        {place && <Place place={place} tint={prompt?.grave ? color.error : null} />}
        {denied && <MicrophoneNote />}
        {state.error === 'load' && <TextLink label={t('listen.model.again')} onPress={getModelAgain} />}
        <Button
          label={t(listening ? 'listen.stop' : 'listen.start')}
          icon={listening ? undefined : 'mic'}
          outlined={listening}
          busy={busy}
          onPress={listening ? engine.stop : () => start({ passage: null, policy: { stallSeconds } })}
          testID="listen.toggle"
        />
        {place && <Button outlined label={t('listen.open', { ref: place.ref })} onPress={open} />}
      </Glass>
      {showEngine && <Figures state={state} view={view} />}
    </>
  );
}

type PlaceProps = {
  place: NonNullable<FreeView['place']>;
  /** Marks the words ahead after a mistake. Not gold: what was heard is. */
  tint: string | null;
};

function Place({ place, tint }: PlaceProps) {
  useQuranFonts();
  const { name, ref, tokens, mushaf, heard, next } = place;
  const styleOf = (at: number) => {
    if (at < heard) return styles.heard;
    return at < heard + AHEAD ? [styles.ahead, tint && { color: tint }] : styles.later;
  };
  return (
    <View style={styles.place}>
      <Text role="heading" style={[text.cardTitle, tabular]} testID="listen.place">{`${name} · ${ref}`}</Text>
      <MushafText large plain={!mushaf} tint={color.cream2} testID="listen.words">
        {tokenRuns(tokens, styleOf)}
      </MushafText>
      {next && (
        <View style={styles.next}>
          <Text style={text.label}>{next.label}</Text>
          <MushafText plain={!next.mushaf} tint={color.cream2}>
            {next.text}
          </MushafText>
        </View>
      )}
    </View>
  );
}

function Figures({ state, view }: { state: ListenerState; view: FreeView }) {
  const i18n = useI18n();
  return (
    <Glass strip style={styles.figures} testID="listen.figures">
      <Text style={text.label}>{i18n.t('listen.numbers')}</Text>
      {engineFigures(state, view, i18n).map(({ label, value, warns }) => (
        <View key={label} style={styles.figure}>
          <Text style={[text.detail, styles.grow]}>{label}</Text>
          <Text style={[text.detail, { color: warns ? color.error : color.cream }]}>{value}</Text>
        </View>
      ))}
      {state.transcript !== '' && (
        <>
          <Text style={text.label}>{i18n.t('listen.transcript')}</Text>
          <MushafText plain tint={color.cream2} small>
            {state.transcript.slice(-TAIL)}
          </MushafText>
        </>
      )}
    </Glass>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { paddingTop: 12, gap: 16 },
  card: { padding: 20, gap: 18 },
  status: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16, rowGap: 4, minHeight: 16 },
  grow: { flex: 1 },
  place: { gap: 12 },
  heard: { color: color.gold },
  ahead: { color: color.cream },
  later: { color: color.cream2 },
  next: { gap: 4, paddingTop: 12, borderTopWidth: 1, borderTopColor: color.glassEdge },
  figures: { padding: 18, gap: 8 },
  figure: { flexDirection: 'row', gap: 12 },
});
