import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { RevisionMark } from '@/core/hifz/document';
import { samePortion } from '@/core/hifz/portions';
import { rangeLabel } from '@/core/hifz/texts';
import type { Portion } from '@/core/quran/units';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { Checkbox } from '@/src/ui/controls/Checkbox';
import { TextLink } from '@/src/ui/controls/TextLink';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { tabular } from '@/src/ui/theme';
import { HIFZ_GREEN, RoundIconButton } from '../parts';
import { Ayahs } from './Ayahs';
import { lessonStyles, StepBody } from './frame';

const RESULTS = ['clean', 'prompted', 'stumbled'] as const;

/** The buttons by which the user or a parent marks the recitation. */
const ResultButtons = ({ onMark }: { onMark: (mark: RevisionMark) => void }) => {
  const { t } = useI18n();
  return (
    <View style={styles.results}>
      {RESULTS.map((mark) => (
        <Button
          key={mark}
          outlined={mark !== 'clean'}
          label={t(`hifzLesson.result.${mark}`)}
          onPress={() => onMark(mark)}
          style={styles.result}
          testID={`hifz.result.${mark}`}
        />
      ))}
    </View>
  );
};

type Props = {
  parts: readonly Portion[];
  /** The parts that the user has ticked as done well. */
  ticked: readonly number[];
  onTick: (part: number) => void;
  onMark: (mark: RevisionMark) => void;
  /** Switches back to the app's check, if there is one. */
  onListener?: () => void;
};

/** Has the user recite all parts from memory and mark them. The text can be opened. */
export function SelfMark({ parts, ticked, onTick, onMark, onListener }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const child = settings.use(({ hifz }) => hifz.who === 'child');
  const [peek, setPeek] = useState<Portion | null>(null);
  const ask = t(child ? 'hifzR2.child.recite' : 'hifzLesson.mark.ask');
  return (
    <StepBody says={ask} bar={<ResultButtons onMark={onMark} />}>
      <Text style={[text.lead, lessonStyles.centred]}>{ask}</Text>
      {parts.map((part, at) => {
        const range = rangeLabel(part, i18n);
        const done = ticked.includes(at);
        const shown = peek !== null && samePortion(peek, part);
        return (
          <View key={range} style={[lessonStyles.card, styles.part]}>
            <View style={styles.line}>
              {parts.length > 1 && (
                <Checkbox
                  label={t('hifzLesson.mark.tick', { range })}
                  done={done}
                  tint={HIFZ_GREEN}
                  onPress={() => onTick(at)}
                />
              )}
              <View style={styles.words}>
                <Text style={[text.cardTitle, tabular]}>{range}</Text>
                <Text style={text.detail}>{i18n.count('ayah', part.to - part.from + 1)}</Text>
              </View>
              <RoundIconButton
                icon={shown ? 'eyeOff' : 'eye'}
                label={`${t('hifz.peek')}, ${range}`}
                expanded={shown}
                onPress={() => setPeek(shown ? null : part)}
              />
            </View>
            {shown && <Ayahs {...part} size={26} />}
          </View>
        );
      })}
      {onListener && <TextLink label={t('hifzLesson.listener')} onPress={onListener} />}
    </StepBody>
  );
}

const styles = StyleSheet.create({
  results: { flex: 1, flexDirection: 'row', gap: 8 },
  result: { flex: 1, alignSelf: 'auto', paddingHorizontal: 6 },
  part: { paddingVertical: 12 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  words: { flex: 1 },
});
