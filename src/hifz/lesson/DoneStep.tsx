import { StyleSheet, View } from 'react-native';
import type { RevisionMark } from '@/core/hifz/document';
import { doneView, type LessonKind } from '@/core/hifz/lesson-view';
import type { Portion } from '@/core/quran/units';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { HIFZ_GREEN, IconRow } from '../parts';
import { lessonStyles, StepBody } from './frame';

type Props = {
  kind: LessonKind;
  parts: readonly Portion[];
  mark: RevisionMark;
  overruled: boolean;
  next: Portion | null;
  /** Set if the app marked the recitation, as it may be wrong. */
  onOverrule?: () => void;
  onClose: () => void;
};

/** The result of the lesson, and what comes next. */
export function DoneStep({ onOverrule, onClose, ...done }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const repeats = settings.use(({ hifz }) => hifz.repeats);
  const { again, title, line, rows } = doneView({ ...done, repeats }, i18n);
  return (
    <StepBody
      says={`${title}. ${line}`}
      bar={<Button label={t('hifz.done')} onPress={onClose} style={lessonStyles.grow} testID="hifz.close" />}
    >
      <View testID="hifz.result" style={styles.head}>
        <View style={[styles.badge, again ? styles.again : styles.good]}>
          <Icon name={again ? 'retry' : 'check'} size={34} color={again ? color.gold : color.night} />
        </View>
        <Text role="heading" style={text.heading}>
          {title}
        </Text>
        <Text style={[text.lead, lessonStyles.centred]}>{line}</Text>
      </View>
      <View style={lessonStyles.card}>
        {rows.map(({ name, detail }, at) => (
          <IconRow
            key={name}
            icon={at === 0 ? (again ? 'book' : 'clock') : 'arrowRight'}
            name={name}
            detail={detail}
            last={at === rows.length - 1}
          />
        ))}
      </View>
      {done.mark === 'stumbled' && onOverrule && <OverruleButton onPress={onOverrule} />}
    </StepBody>
  );
}

/** Lets the user correct the app's mark. */
export function OverruleButton({ onPress }: { onPress: () => void }) {
  const { t } = useI18n();
  return (
    <View style={styles.over}>
      <Button outlined label={t('hifzR2.over')} onPress={onPress} testID="hifz.over" />
      <Text style={[text.help, lessonStyles.centred]}>{t('hifzR2.over.note')}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  head: { alignItems: 'center', gap: 6, paddingVertical: 18 },
  badge: {
    width: 76,
    height: 76,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 6,
    borderWidth: 2,
    borderRadius: 38,
  },
  good: { borderColor: HIFZ_GREEN, backgroundColor: HIFZ_GREEN },
  again: { borderColor: color.gold },
  over: { flexGrow: 1, flexShrink: 1, gap: 8 },
});
