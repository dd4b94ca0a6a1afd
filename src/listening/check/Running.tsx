/*
 * Shows a check while it listens, either as a normal screen with its card and buttons or as the
 * dark view when the eyes mode is chosen. A tap on the dark view brings up the normal screen for a
 * moment, after which a timer darkens it again. The parent is told of each change through onDark,
 * so that it can hide what it draws around this screen. Pausing goes to the engine, while
 * stopping, peeking and marking a miss go to the runner.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatSeconds } from '@/core/listening/report-view';
import { lessonStyles, StepBody } from '@/src/hifz/lesson/frame';
import { Text } from '@/src/platform/text';
import { tvs } from '@/src/state/tvs';
import { Button } from '@/src/ui/controls/Button';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { RecordingMark } from '../contribution/SavedRecording';
import { CheckCard } from './CheckCard';
import { DarkView } from './DarkView';
import type { Check } from './use-check';
import { useCheckView } from './use-check-view';

/**
 * How long the normal screen stays after a tap on the dark view: 5 seconds.
 */
const LOOK_MS = 5000;
const TALQIN = { off: 'hifz.talqin.off', on: 'hifzR2.talqin.on', waiting: 'hifzR2.talqin.waiting' } as const;

/** The screen during a check. */
export function Running({ flow, onDark }: { flow: Check; onDark?: (dark: boolean) => void }) {
  const i18n = useI18n();
  const { t } = i18n;
  const { view, talqin } = useCheckView(flow);
  const { runner, range, misses, peeking, modes, tv } = flow;
  const paused = flow.engine.use(({ phase }) => phase === 'paused');
  // Stays true during a short look, when the card is opened at once, so the user needn't hold it
  // to peek.
  const closed = modes.includes('eyes');

  /** When the user tapped the dark view to see the screen for a moment; 0 if they didn't. */
  const [lookedAt, setLookedAt] = useState(0);
  // A tap sets the time, which ends the dark view; 5000 ms later the time returns to 0 and the
  // dark view comes back. The cleanup drops the timer if the check ends during the look.
  useEffect(() => {
    if (lookedAt === 0) return;
    const timer = setTimeout(() => setLookedAt(0), LOOK_MS);
    return () => clearTimeout(timer);
  }, [lookedAt]);
  const dark = closed && lookedAt === 0;
  // The cleanup reports false, so a check that ends in the dark view doesn't leave the parent
  // without its top bar. onDark should keep its identity between renders, as a state setter does;
  // a new function each time would report false and then true again on every render.
  useEffect(() => {
    onDark?.(dark);
    return () => onDark?.(false);
  }, [dark, onDark]);

  const recording = flow.recording.isOn() && <RecordingMark engine={flow.engine} />;
  if (dark) {
    return (
      <DarkView
        {...{ view, range, paused, talqin }}
        onTap={() => setLookedAt(Date.now())}
        onStop={runner.finish}
      >
        {recording}
      </DarkView>
    );
  }

  // Stays empty without a chosen TV or when its pairing isn't found, and the remark about the TV
  // is then left out.
  const shownOn = tv.tv && tvs.pairingOf(tv.tv)?.name;
  // Undefined for an empty list. The label tests for exactly that, so a miss marked at 0 seconds
  // still shows its time.
  const lastMiss = misses.at(-1);
  const remarks = [t('hifz.peek.hold'), t(TALQIN[talqin])];
  if (shownOn) remarks.push(t('hifz.tv.shown', { name: shownOn }));
  return (
    <StepBody
      bar={
        <>
          <Button
            outlined
            label={t(paused ? 'hifz.resume' : 'hifz.pause')}
            onPress={paused ? flow.engine.resume : flow.engine.pause}
            style={lessonStyles.grow}
          />
          <Button
            label={t('hifz.stop')}
            onPress={runner.finish}
            style={lessonStyles.wide}
            testID="check.stop"
          />
        </>
      }
    >
      {recording}
      <CheckCard
        listening
        view={view}
        from={range.from}
        open={peeking || closed}
        forListener={modes.includes('listener') && !peeking}
        onPeek={runner.peek}
      />
      <View style={styles.under}>
        <Text style={[text.detail, styles.centred]}>{view.counts}</Text>
        <SmallButton
          kind="quiet"
          label={
            lastMiss === undefined
              ? t('contrib.miss')
              : t('contrib.miss.marked', { time: formatSeconds(lastMiss, i18n) })
          }
          accessibilityLabel={t('contrib.miss.help')}
          onPress={runner.markMiss}
        />
        {remarks.map((remark) => (
          <Text key={remark} style={[text.help, styles.centred]}>
            {remark}
          </Text>
        ))}
      </View>
      <Text style={text.fine}>{t('listen.disclaimer')}</Text>
    </StepBody>
  );
}

const styles = StyleSheet.create({
  under: { alignItems: 'center', gap: 8 },
  centred: { textAlign: 'center' },
});
