import { StyleSheet, View } from 'react-native';
import { surahName } from '@/core/player/texts';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { inertProps } from '@/src/platform/inert';
import { TextSize } from '@/src/platform/text-size';
import { ink } from '@/src/quran/inks';
import { settings } from '@/src/state/settings';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { fadeStyle } from '@/src/ui/fade-style';
import { useI18n } from '@/src/ui/i18n';
import { useSides } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { panel } from '@/src/ui/theme';
import { BARS_FADE_MS } from './ReaderBar';

type Props = {
  top: number;
  shown: boolean;
  inPane: boolean;
  fromHifz: boolean;
  onReadOn: () => void;
  onBack: () => void;
};

/** Larger words would cover what stands below the banner. */
const MAX_FONT_SCALE = 1.1;

/** Says during a visit that the stored reading place doesn't move. */
export function VisitBanner({ top, shown, inPane, fromHifz, onReadOn, onBack }: Props) {
  const { t, number } = useI18n();
  const { column } = useSides();
  const resume = settings.use(({ quran }) => quran.resume);
  const textSize = Math.min(1, MAX_FONT_SCALE / useFontScale());
  return (
    <View
      testID="reader.visit"
      {...inertProps(!shown)}
      style={[
        styles.banner,
        { top, marginLeft: inPane ? 0 : column.left, marginRight: column.right },
        fadeStyle(shown, BARS_FADE_MS),
      ]}
    >
      <TextSize value={textSize}>
        <FitText lines={2} style={[text.detail, styles.words]}>
          {resume
            ? t('reader.r2.visit', { surah: surahName(resume.surah), ayah: number(resume.ayah) })
            : t('reader.r2.visit.none')}
        </FitText>
        <SmallButton
          label={t(fromHifz ? 'reader.r2.visit.hifzBack' : 'reader.r2.readOn')}
          onPress={fromHifz ? onBack : onReadOn}
        />
      </TextSize>
    </View>
  );
}

const styles = StyleSheet.create({
  banner: {
    ...panel,
    position: 'absolute',
    left: 12,
    right: 12,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 50,
    paddingVertical: 6,
    paddingStart: 16,
    paddingEnd: 8,
    borderRadius: 25,
    backgroundColor: ink.barSolid, // the text scrolls under it
  },
  words: { flex: 1 },
});
