import { useEffect, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { quranLayers } from '@/core/content/list';
import { scriptLayer } from '@/core/document/layers';
import { withScriptAnswer, withScriptLater, withScriptShown } from '@/core/document/updaters';
import { withNumberTied } from '@/core/quran/words';
import { scriptsToAsk } from '@/core/reader/script-choice';
import { Modal } from '@/src/platform/modal';
import { Text } from '@/src/platform/text';
import { SCRIPT_FACES } from '@/src/quran/fonts';
import { quranText } from '@/src/quran/text';
import { Scene } from '@/src/stage/Scene';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color, panel } from '@/src/ui/theme';

/** Asks a new user once which script they are used to. If they go back without an answer, it asks again next time. */
export function ScriptQuestion() {
  const { t } = useI18n();
  const { top, bottom } = useSafeAreaInsets();
  const { compact } = useLayout();
  const [choices, setChoices] = useState(() => scriptsToAsk(settings.read()));
  const [chosen, setChosen] = useState(() => scriptLayer(settings.read())?.id ?? '');
  const isOpen = choices.length > 0;
  useEffect(() => {
    if (isOpen) settings.update(withScriptShown);
  }, [isOpen]);
  if (!isOpen) return null;

  const close = () => setChoices([]);
  return (
    <Modal label={t('script.ask.title')} onBack={close}>
      <View style={styles.screen}>
        <Scene dim />
        <ScrollView
          testID="script.ask.scroll"
          contentContainerStyle={[styles.body, { paddingTop: top + (compact ? 20 : 56) }]}
        >
          <Text style={text.label}>{t('script.ask.kicker')}</Text>
          <Text role="heading" style={text.heading}>
            {t('script.ask.title')}
          </Text>
          <Text style={text.lead}>{t('script.ask.sub')}</Text>
          <View role="radiogroup" aria-label={t('script.ask.title')} style={styles.choices}>
            {choices.map(({ id, name, who }) => (
              <Pressable
                key={id}
                role="radio"
                aria-checked={id === chosen}
                aria-label={`${t(name)}. ${t(who)}`}
                onPress={() => setChosen(id)}
                style={[styles.choice, id === chosen && styles.chosen]}
              >
                <Text style={text.name}>{t(name)}</Text>
                <Text style={text.help}>{t(who)}</Text>
                <Sample script={id} />
              </Pressable>
            ))}
          </View>
          <Text style={text.fine}>{t('reader.r2.ask.until')}</Text>
        </ScrollView>
        <View testID="script.ask.foot" style={[styles.foot, { paddingBottom: bottom + 16 }]}>
          <Button
            label={t('script.ask.continue')}
            style={styles.answer}
            onPress={() => {
              settings.update((all) => withScriptAnswer(all, chosen));
              close();
            }}
          />
          <Button
            outlined
            label={t('reader.r2.ask.later')}
            style={styles.answer}
            onPress={() => {
              settings.update(withScriptLater);
              close();
            }}
          />
        </View>
      </View>
    </Modal>
  );
}

/** Two ayahs that everybody knows. */
function Sample({ script }: { script: string }) {
  const [here, setHere] = useState(() => quranText.has(script));
  useEffect(() => quranText.ensure([script], setHere), [script]);
  if (!here) return null;
  const { family, leading } =
    SCRIPT_FACES[quranLayers().find(({ id }) => id === script)?.font === 'indopak' ? 'indopak' : 'madinah'];
  const ayahs = [2, 5].map((ayah) => withNumberTied(quranText.ayah(script, 1, ayah)));
  return (
    <Text
      aria-hidden
      allowFontScaling={false}
      style={[styles.sample, { fontFamily: family, lineHeight: Math.round(SAMPLE * leading) }]}
    >
      {ayahs.join(' ')}
    </Text>
  );
}

const SAMPLE = 28;

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: color.night },
  body: {
    width: '100%',
    maxWidth: 560,
    alignSelf: 'center',
    gap: 10,
    paddingHorizontal: 20,
    paddingBottom: 24,
  },
  choices: { gap: 14, marginTop: 12 },
  choice: { ...panel, gap: 4, padding: 18, borderRadius: 24 },
  chosen: { borderColor: color.gold },
  sample: { marginTop: 6, fontSize: SAMPLE, writingDirection: 'rtl', textAlign: 'right', color: color.cream },
  foot: {
    flexDirection: 'row',
    width: '100%',
    maxWidth: 560,
    alignSelf: 'center',
    gap: 10,
    paddingTop: 12,
    paddingHorizontal: 20,
  },
  answer: { flex: 1 },
});
