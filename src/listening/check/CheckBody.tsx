import { router } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { portionParams } from '@/core/hifz/route';
import { checkView } from '@/core/listening/check-view';
import { HIFZ_LADDERS } from '@/core/listening/prompt-policy';
import { clockOf, summaryText } from '@/core/listening/report-view';
import { surahName } from '@/core/player/texts';
import { lessonLook, StepBody } from '@/src/hifz/lesson/frame';
import { share } from '@/src/platform/share';
import { Text } from '@/src/platform/text';
import { useHasAudio } from '@/src/player/quran';
import { quranText, useLayers } from '@/src/quran/text';
import { openReader } from '@/src/state/openers';
import { settings } from '@/src/state/settings';
import { tvs } from '@/src/state/tvs';
import { Button } from '@/src/ui/controls/Button';
import { Chips } from '@/src/ui/controls/Chips';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { TextLink } from '@/src/ui/controls/TextLink';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { RecordingMark, SavedRecording } from '../contribution/SavedRecording';
import { EarTrouble } from '../EarTrouble';
import { MicrophoneNote } from '../MicrophoneNote';
import { ModelCard } from '../ModelCard';
import { useModel } from '../model';
import { CheckCard } from './CheckCard';
import { DarkView } from './DarkView';
import { Report } from './Report';
import type { Check } from './use-check';

export type Way = { label: string; onPress: () => void };

type Props = {
  flow: Check;
  /** Begins with any recitation, and finds where it is. */
  finding?: boolean;
  next?: Way | null;
  onDone?: () => void;
  onDark?: (dark: boolean) => void;
};

const LOOK_MS = 5000;
const LOOK_HELP = {
  listener: 'hifz.forListener.help',
  eyes: 'hifz.eyes.help',
  tv: 'hifz.tv.help',
} as const;

/** A recitation check, from its first button to its report. */
export function CheckBody({ flow, finding = false, next, onDone, onDark }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  useLayers(['ar', 'ar-madinah']);
  const state = flow.ear.use();
  const { hint, talqin: wantsTalqin } = settings.use(({ hifz }) => hifz);
  const [looking, setLooking] = useState(0);
  const ready = useModel().phase === 'present';

  const { phase, range, report, check, misses, peeking, recite, looks, tv } = flow;
  const ladder = HIFZ_LADDERS[hint];
  const listening = phase === 'listening';
  const paused = state.phase === 'paused';
  const hasAudio = useHasAudio(range.surah);
  const talqin = wantsTalqin && hasAudio;
  const facts = { state, range, report: check?.session.report(0) ?? null, ladder, talqin };
  const view = checkView(facts, quranText, i18n);

  useEffect(() => {
    if (looking === 0) return;
    const timer = setTimeout(() => setLooking(0), LOOK_MS);
    return () => clearTimeout(timer);
  }, [looking]);
  // The first words to be said into the reciter's ear mustn't come too late.
  const knows = wantsTalqin && !(finding && (phase === 'ready' || phase === 'finding'));
  const prepare = useEffectEvent(() => recite.prepare(range.surah));
  useEffect(() => {
    if (knows) prepare();
  }, [knows]);
  const dark = listening && looks.includes('eyes') && looking === 0;
  useEffect(() => {
    onDark?.(dark);
    return () => onDark?.(false);
  }, [dark, onDark]);

  if (dark) {
    const look = () => setLooking(Date.now());
    return (
      <DarkView
        {...{ view, range, paused, talqin }}
        awaitsTalqin={wantsTalqin && !talqin}
        onTap={look}
        onStop={flow.finish}
      >
        {flow.isRecording() && <RecordingMark seconds={state.elapsedSeconds} />}
      </DarkView>
    );
  }

  if (phase === 'report' && report) {
    const drill = (ayahs: readonly number[]) => {
      recite.stop();
      // biome-ignore lint/suspicious/noThenProperty: an address, which nobody waits for
      const params = { ...portionParams(range), list: ayahs.join(','), then: '1' };
      router.push({ pathname: '/hifz/learn', params });
    };
    return (
      <StepBody
        bar={
          <>
            <Button ghost label={t('hifz.again')} onPress={flow.again} style={lessonLook.grow} />
            {next && (
              <Button label={next.label} onPress={next.onPress} style={lessonLook.grow} testID="check.next" />
            )}
            {!next && onDone && <Button label={t('hifz.done')} onPress={onDone} style={lessonLook.grow} />}
          </>
        }
      >
        <EarTrouble />
        {!flow.kept && (
          <Glass strip style={styles.card} testID="report.unsaved">
            <Text role="alert" style={[text.body, { color: color.error }]}>
              {t('hifz.report.notKept')}
            </Text>
            <Button ghost label={t('hifz.report.keep')} onPress={() => flow.keep(report)} />
          </Glass>
        )}
        {flow.saved && <SavedRecording id={flow.saved} />}
        <Report
          report={report}
          recite={recite}
          stallSeconds={ladder[2]}
          onOpen={() => openReader({ n: String(range.surah), ayah: String(range.from), from: 'hifz' })}
          onShare={() => void share.text(summaryText(report, i18n, misses), surahName(range.surah))}
          onDrill={drill}
        />
        {next && onDone && <TextLink label={t('hifz.today.doneForToday')} onPress={onDone} />}
      </StepBody>
    );
  }

  const loading = state.phase === 'loading';
  const looksFor = finding && !listening;
  const begin = looksFor ? flow.startFinding : flow.startCheck;
  const shownOn = tv.tv && tvs.pairingOf(tv.tv)?.name;
  const lastMiss = misses.at(-1);
  return (
    <StepBody
      bar={
        listening ? (
          <>
            <Button
              ghost
              label={t(paused ? 'hifz.resume' : 'hifz.pause')}
              onPress={paused ? flow.ear.resume : flow.ear.pause}
              style={lessonLook.grow}
            />
            <Button label={t('hifz.stop')} onPress={flow.finish} style={styles.wide} testID="check.stop" />
          </>
        ) : phase === 'finding' ? (
          <Button ghost label={t('listen.stop')} onPress={flow.finish} style={lessonLook.grow} />
        ) : (
          phase === 'ready' && (
            <Button
              icon="mic"
              label={t(loading ? 'listen.loading' : looksFor ? 'hifzR2.find.begin' : 'hifz.start')}
              busy={flow.starting || loading}
              disabled={!ready}
              onPress={begin}
              style={lessonLook.grow}
              testID="check.start"
            />
          )
        )
      }
    >
      {listening && flow.isRecording() && <RecordingMark seconds={state.elapsedSeconds} />}
      <ModelCard />
      {looksFor ? (
        <Finding flow={flow} />
      ) : (
        <CheckCard
          view={view}
          from={range.from}
          listening={listening}
          open={peeking || (listening && looks.includes('eyes'))}
          forListener={looks.includes('listener') && !peeking}
          onPeek={flow.peek}
        />
      )}
      {flow.denied && <MicrophoneNote say={looksFor ? 'hifzR2.find.noMic' : 'listen.micDenied'} />}
      <EarTrouble />
      {listening && (
        <View style={styles.under}>
          <Text style={[text.detail, styles.centred]}>{view.counts}</Text>
          <SmallButton
            kind="quiet"
            label={
              lastMiss === undefined
                ? t('contrib.miss')
                : t('contrib.miss.marked', { time: clockOf(lastMiss, i18n) })
            }
            spoken={t('contrib.miss.help')}
            onPress={flow.markMiss}
          />
          <Text style={[text.help, styles.centred]}>{t('hifz.peek.hold')}</Text>
          <Text style={[text.help, styles.centred]}>{t(talqinText(wantsTalqin, talqin))}</Text>
          {shownOn && (
            <Text style={[text.help, styles.centred]}>{t('hifz.tv.shown', { name: shownOn })}</Text>
          )}
        </View>
      )}
      {phase === 'ready' && !looksFor && (
        <>
          <Text style={text.help}>{t(`settings.hifz.hint.help.${hint}`)}</Text>
          <Chips
            multi
            label={t('hifz.tasmi')}
            value={looks}
            onChange={flow.setLooks}
            options={[
              { value: 'listener', label: t('hifz.forListener') },
              { value: 'eyes', label: t('hifz.eyes') },
              ...(tv.paired ? [{ value: 'tv' as const, label: t('hifz.tv') }] : []),
            ]}
          />
          {looks.map((each) => (
            <Text key={each} style={text.help}>
              {t(LOOK_HELP[each])}
            </Text>
          ))}
        </>
      )}
      <Text style={text.fine}>{t('listen.disclaimer')}</Text>
    </StepBody>
  );
}

function Finding({ flow }: { flow: Check }) {
  const { t, number } = useI18n();
  const { surah, ayah } = flow.ear.use();
  const found = flow.phase === 'finding' && surah > 0 && ayah > 0;
  const choose = async () => {
    await flow.finish();
    router.replace('/hifz/portion');
  };
  return (
    <Glass style={styles.card} testID="check.finding">
      <Text style={text.label}>{t('hifz.find')}</Text>
      {flow.phase === 'ready' && (
        <>
          <Text style={text.lead}>{t('hifzR2.find.intro')}</Text>
          <Text style={text.help}>{t('hifzR2.find.mic')}</Text>
          <Button ghost label={t('hifzR2.find.choose')} onPress={choose} />
        </>
      )}
      {flow.phase === 'finding' && !found && <Text style={text.lead}>{t('hifz.find.listening')}</Text>}
      {found && (
        <>
          <Text role="status" style={text.title}>
            {t('hifzR2.find.found', { surah: surahName(surah), ayah: number(ayah) })}
          </Text>
          <Text style={text.body}>{t('hifz.find.toEnd')}</Text>
          <Button label={t('hifzR2.find.yes')} onPress={flow.confirmFound} testID="check.found" />
          <Button ghost label={t('hifzR2.find.no')} onPress={choose} />
          <Text style={text.help}>{t('hifzR2.find.counted')}</Text>
        </>
      )}
    </Glass>
  );
}

const talqinText = (wanted: boolean, live: boolean) => {
  if (!wanted) return 'hifz.talqin.off';
  return live ? 'hifzR2.talqin.on' : 'hifzR2.talqin.waiting';
};

const styles = StyleSheet.create({
  card: { padding: 20, gap: 14 },
  under: { alignItems: 'center', gap: 8 },
  centred: { textAlign: 'center' },
  wide: { flex: 2, alignSelf: 'auto', paddingHorizontal: 8 },
});
