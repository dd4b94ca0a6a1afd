/*
 * Shows what is about to be checked and lets the user choose how to follow it, before the start
 * button hands over to the runner. The card is drawn from the same check view that is used while
 * listening. The chosen modes live in the flow, so they are still there when the running screen
 * reads them.
 */
import { StepBody } from '@/src/hifz/lesson/frame';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { Chips } from '@/src/ui/controls/Chips';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { ListeningProblem } from '../ListeningProblem';
import { MicrophoneNote } from '../MicrophoneNote';
import { ModelCard } from '../ModelCard';
import { CheckCard } from './CheckCard';
import { StartButton } from './StartButton';
import type { Check } from './use-check';
import { useCheckView } from './use-check-view';

/**
 * Has a text for each mode, as the list under the chips looks up every chosen mode here.
 */
const HELP = { listener: 'hifz.forListener.help', eyes: 'hifz.eyes.help', tv: 'hifz.tv.help' } as const;

/** The screen before a check: its portion, and how it is followed. */
export function Ready({ flow }: { flow: Check }) {
  const { t } = useI18n();
  const { view } = useCheckView(flow);
  // This value becomes part of a text key, so each possible hint needs its own help text.
  const hint = settings.use(({ hifz }) => hifz.hint);
  // The TV is offered as a mode only while tv.paired is truthy.
  const { modes, tv } = flow;
  return (
    <StepBody bar={<StartButton flow={flow} label={t('hifz.start')} onPress={flow.runner.startCheck} />}>
      <ModelCard />
      <CheckCard view={view} from={flow.range.from} />
      {flow.denied && <MicrophoneNote />}
      <ListeningProblem />
      <Text style={text.help}>{t(`settings.hifz.hint.help.${hint}`)}</Text>
      <Chips
        multi
        label={t('hifz.tasmi')}
        value={modes}
        onChange={flow.setModes}
        options={[
          { value: 'listener', label: t('hifz.forListener') },
          { value: 'eyes', label: t('hifz.eyes') },
          ...(tv.paired ? [{ value: 'tv' as const, label: t('hifz.tv') }] : []),
        ]}
      />
      {modes.map((each) => (
        <Text key={each} style={text.help}>
          {t(HELP[each])}
        </Text>
      ))}
      <Text style={text.fine}>{t('listen.disclaimer')}</Text>
    </StepBody>
  );
}
