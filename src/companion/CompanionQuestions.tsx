import { usePathname } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  type CompanionQuestion,
  companionQuestion,
  type QuestionAnswer,
  withAnswer,
} from '@/core/companion/questions';
import { Text } from '@/src/platform/text';
import { person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { useSettled } from '@/src/ui/use-second-tap-guard';
import { Choices } from './Choices';
import { Quote, Refused } from './parts';

/** Asks on the home what the companion may do, one question at a time. */
export function CompanionQuestions() {
  const { t } = useI18n();
  const records = person.use();
  const isHome = usePathname() === '/';
  const [refused, setRefused] = useState(false);
  // Questions that were closed but not saved. They come back when the app starts again.
  const [putAway, setPutAway] = useState<readonly string[]>([]);
  const due = useView(
    (now, settings, i18n) =>
      isHome && settings.setupComplete ? companionQuestion(now, settings, records, i18n, putAway) : null,
    [isHome, records, putAway],
  );
  // Keeps the last question while its sheet slides out.
  const [shown, setShown] = useState<CompanionQuestion | null>(due);
  if (due && due !== shown) setShown(due);
  const settled = useSettled(due?.key ?? '');
  if (!shown) return null;

  const save = (question: CompanionQuestion, answer: QuestionAnswer, options?: { quiet: boolean }) =>
    settings.update((now) => withAnswer(now, question, answer), options);
  const close = () => {
    if (!due || !settled) return;
    if (!save(due, due.answerWhenClosed)) setPutAway([...putAway, due.key]);
    setRefused(false);
  };
  const { kind, title, lead, hint, line, ask, choices, note } = shown;
  return (
    <Sheet
      open={due !== null}
      onClose={close}
      onLink={() => {}} // which is no answer: the question leaves and returns with the home
      onGone={() => setShown(null)}
      title={title}
      subtitle={lead}
      page={shown.key}
    >
      <View
        testID={`companion.ask.${kind}`}
        style={[styles.question, { pointerEvents: settled ? 'auto' : 'none' }]}
      >
        {hint && <Text style={text.help}>{hint}</Text>}
        {line && <Quote line={line} />}
        {ask && <Text style={text.label}>{ask}</Text>}
        <Choices
          label={ask || title}
          choices={choices}
          onChoose={(answer) => due && setRefused(!save(due, answer, { quiet: true }))}
        />
        <Refused text={refused ? t('settings.saveFailed.phone') : ''} />
        {note && <Text style={text.fine}>{note}</Text>}
      </View>
    </Sheet>
  );
}

const styles = StyleSheet.create({ question: { gap: 14 } });
