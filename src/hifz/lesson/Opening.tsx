import { useFocusEffect } from 'expo-router';
import { useCallback, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ISTIADHAH, inMushafSpelling, opensSurah, zidniWords } from '@/core/hifz/opening';
import { BASMALA } from '@/core/quran/surahs';
import type { Portion } from '@/core/quran/units';
import { cutEndMark } from '@/core/quran/words';
import { Text } from '@/src/platform/text';
import { MUSHAF_FONT } from '@/src/quran/fonts';
import { quranText } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { Button } from '@/src/ui/controls/Button';
import { TextLink } from '@/src/ui/controls/TextLink';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { useLayout } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color, font } from '@/src/ui/theme';
import { useListeningCheck } from '../aid';
import { lessonStyles, StepBody } from './frame';
import { useOpeningSound } from './use-opening-sound';

const AUTOPLAY_DELAY_MS = 500;

/** The words said before reciting, shown and played at the beginning of each lesson. */
export function Opening({ lesson, onBegin }: { lesson: Portion; onBegin: () => void }) {
  const { t } = useI18n();
  const Check = useListeningCheck();
  const dua = settings.use(({ hifz }) => hifz.opening.dua);
  const sound = useOpeningSound();
  const basmala = opensSurah(lesson);
  const [hidden, setHidden] = useState(false);
  const own = quranText.has('ar-madinah');
  const zidni = own
    ? zidniWords(cutEndMark(quranText.ayah('ar-madinah', 20, 114)).body)
    : zidniWords(quranText.ayah('ar', 20, 114));

  const { available } = sound;
  const played = useRef(false);
  const play = useEffectEvent(() => {
    played.current = true;
    sound.play(basmala);
  });
  // The sound may arrive while another screen is shown, and would end the adhan there.
  useFocusEffect(
    useCallback(() => {
      if (!available || played.current) return;
      const soon = setTimeout(() => play(), AUTOPLAY_DELAY_MS);
      return () => clearTimeout(soon);
    }, [available]),
  );

  const hide = () => {
    const off = settings.update((now) => ({ ...now, hifz: { ...now.hifz, opening: { dua: false } } }));
    if (off) setHidden(true);
    else toast(t('settings.saveFailed.phone'));
  };
  return (
    <StepBody
      bar={
        <>
          {available && (
            <Button
              outlined
              icon="ear"
              label={t('hifzLesson.hearIt')}
              onPress={() => sound.play(basmala)}
              style={lessonStyles.grow}
            />
          )}
          <Button
            label={t('hifzLesson.begin')}
            icon="arrowRight"
            onPress={onBegin}
            style={lessonStyles.grow}
            testID="hifz.begin"
          />
        </>
      }
    >
      <View style={lessonStyles.card}>
        <View style={styles.head}>
          <Icon name="ear" size={16} color={color.goldLine} />
          <Text style={text.label}>{t('hifzLesson.opening.title')}</Text>
        </View>
        <Phrase
          arabic={own ? inMushafSpelling(ISTIADHAH) : ISTIADHAH}
          translit={t('hifzLesson.opening.audhu.translit')}
          meaning={t('hifzLesson.opening.audhu.meaning')}
        />
        {basmala && (
          <>
            <View style={styles.rule} />
            <Phrase
              arabic={cutEndMark(quranText.ayah('ar-madinah', 1, 1)).body || BASMALA}
              translit={t('hifzLesson.opening.basmala.translit')}
              meaning={t('hifzLesson.opening.basmala.meaning')}
            />
          </>
        )}
      </View>
      <Text style={[text.help, lessonStyles.centred]}>
        {`${t('hifzLesson.opening.source')}\n${t(`hifzLesson.opening.basmala.${basmala ? 'shown' : 'inside'}`)}`}
      </Text>
      {Check && <Text style={[text.help, lessonStyles.centred]}>{t('hifzR2.limits')}</Text>}
      {dua && zidni !== '' && (
        <View style={[lessonStyles.card, styles.gold]}>
          <Text style={[text.label, lessonStyles.centred]}>{t('hifzLesson.opening.ayah.title')}</Text>
          <Phrase
            arabic={zidni}
            translit={t('hifzLesson.opening.ayah.translit')}
            meaning={t('hifzLesson.opening.ayah.meaning')}
          />
          <TextLink label={t('hifzLesson.opening.ayah.hide')} onPress={hide} />
        </View>
      )}
      {hidden && <Text style={[text.help, lessonStyles.centred]}>{t('hifzLesson.opening.ayah.hidden')}</Text>}
    </StepBody>
  );
}

function Phrase({ arabic, translit, meaning }: { arabic: string; translit: string; meaning: string }) {
  const { kind } = useLayout();
  const own = quranText.has('ar-madinah');
  return (
    <View style={styles.said}>
      <Text
        style={[
          styles.arabic,
          { fontFamily: own ? MUSHAF_FONT : font.arabic },
          kind === 'tablet' && styles.large,
        ]}
      >
        {arabic}
      </Text>
      <Text style={[text.body, lessonStyles.centred, { color: color.cream }]}>{translit}</Text>
      <Text style={[text.body, lessonStyles.centred]}>{meaning}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  said: { gap: 3 },
  arabic: {
    fontSize: 29,
    lineHeight: 56,
    textAlign: 'center',
    writingDirection: 'rtl',
    color: color.cream,
  },
  large: { fontSize: 36, lineHeight: 68 },
  rule: { height: 1, marginHorizontal: 40, backgroundColor: color.glassEdge },
  gold: { borderColor: color.goldLine },
});
