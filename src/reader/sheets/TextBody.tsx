import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { isAddedContent } from '@/core/content/list';
import { contentName } from '@/core/content/names';
import { type QuranSettings, withQuran } from '@/core/document/document';
import {
  defaultLayer,
  meaningTranslation,
  scriptLayer,
  translationInUse,
  transliterationInUse,
  withTranslationToggled,
  withTransliterationToggled,
} from '@/core/document/layers';
import { QURAN_SIZE_LIMITS, type ReadMode } from '@/core/document/terms';
import { withChosenTranslation } from '@/core/document/updaters';
import { cutEndMark } from '@/core/quran/words';
import { useContentList } from '@/src/content/catalog';
import { markContentChosen, useNewContent } from '@/src/content/new-content';
import { Text } from '@/src/platform/text';
import { scriptFamily } from '@/src/quran/fonts';
import { ink } from '@/src/quran/inks';
import { quranText } from '@/src/quran/text';
import { Help, SwitchRow } from '@/src/settings/kit';
import { settings } from '@/src/state/settings';
import { Segmented } from '@/src/ui/controls/Segmented';
import { Slider } from '@/src/ui/controls/Slider';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { StepButton } from '@/src/ui/controls/StepButton';
import { useI18n } from '@/src/ui/i18n';
import { Panel } from '@/src/ui/Panel';
import { text } from '@/src/ui/text-styles';
import { color, font } from '@/src/ui/theme';
import { Label } from './parts';

type Sizes = QuranSettings['sizes'];
type SizeName = keyof Sizes;

const SIZE_NAMES: readonly SizeName[] = ['arabic', 'translit', 'translation'];
const STEP = 2;
const FIRST_AYAH = [1, 1] as const;

/** How the Quran is read: its view, sizes, translation, colours and script. */
export function TextBody({ mode, onMode }: { mode: ReadMode; onMode: (mode: ReadMode) => void }) {
  const i18n = useI18n();
  const { t } = i18n;
  const { quran } = settings.use();
  const translitShown = settings.use((all) => transliterationInUse(all) !== 'off');
  const [lastTranslit] = useState(() => transliterationInUse(settings.read()));
  const translationShown = settings.use((all) => translationInUse(all) !== 'off');
  const script = settings.use((all) => scriptLayer(all)?.id ?? '');
  const { scripts, ...translations } = useTranslations();

  const change = (part: Partial<QuranSettings>) => settings.update((all) => withQuran(all, part));
  return (
    <View>
      <Label>{t('reader.aa.how')}</Label>
      <Segmented
        label={t('reader.aa.how')}
        options={[
          { value: 'page', label: t('reader.aa.page'), icon: 'book' },
          { value: 'verse', label: t('reader.aa.verse'), icon: 'lines' },
        ]}
        value={mode}
        onChange={onMode}
      />
      <Help>{t(mode === 'page' ? 'reader.aa.page.note' : 'reader.aa.verse.note')}</Help>

      <Label>{t('reader.aa.sizes')}</Label>
      <SizeRows stored={quran.sizes} onSizes={(sizes) => change({ sizes })} />

      <Panel>
        <SwitchRow
          testID="aa.translit"
          title={t('reader.aa.translit')}
          on={translitShown}
          onToggle={() => settings.update((all) => withTransliterationToggled(all, lastTranslit))}
        />
        <SwitchRow
          testID="aa.translation"
          title={t('reader.aa.translation')}
          on={translationShown}
          onToggle={() => settings.update(withTranslationToggled)}
        />
      </Panel>
      <Translations {...translations} shown={translationShown} />
      <Help>{t('reader.r2.aa.kept')}</Help>

      <Label>{t('reader.aa.tajweed')}</Label>
      <Panel>
        <SwitchRow
          testID="aa.tajweed"
          title={t('reader.aa.tajweed.switch')}
          on={quran.tajweed}
          onToggle={() => change({ tajweed: !quran.tajweed })}
        />
      </Panel>
      {quran.tajweed && <Help>{t('reader.aa.tajweed.note')}</Help>}

      {scripts.length > 1 && (
        <>
          <Label>{t('reader.aa.script')}</Label>
          <Segmented
            label={t('reader.aa.script')}
            options={scripts.map((layer) => ({ value: layer.id, label: contentName(layer, i18n) }))}
            value={script}
            onChange={(id) => change({ script: id })}
          />
          <Help>{t('reader.aa.script.note')}</Help>
        </>
      )}
    </View>
  );
}

/** A sample of the text over the three sizes that it is drawn in. */
function SizeRows({ stored, onSizes }: { stored: Sizes; onSizes: (sizes: Sizes) => void }) {
  const { t, number } = useI18n();
  const [dragged, setDragged] = useState<Sizes | null>(null);
  const sizes = dragged ?? stored;
  const keep = (next: Sizes) => {
    onSizes(next);
    setDragged(null);
  };
  return (
    <>
      <Sample sizes={sizes} />
      {SIZE_NAMES.map((name) => {
        const [least, most] = QURAN_SIZE_LIMITS[name];
        const label = t(`reader.aa.${name}`);
        const step = (way: 1 | -1) => () => {
          const now = settings.read().quran.sizes;
          const next = Math.min(most, Math.max(least, now[name] + way * STEP));
          if (next === now[name]) return false;
          keep({ ...now, [name]: next });
          return true;
        };
        return (
          <View key={name} style={styles.size}>
            <Text style={[text.detail, styles.sizeName]}>{label}</Text>
            <StepButton aria-label={t('reader.aa.smaller', { label })} onStep={step(-1)} style={styles.step}>
              <Text style={[text.chip, { fontSize: 13 }]}>A−</Text>
            </StepButton>
            <Slider
              testID={`aa.size.${name}`}
              label={label}
              value={sizes[name]}
              min={least}
              max={most}
              step={0.5}
              valueText={number(sizes[name])}
              onChange={(value) => setDragged({ ...sizes, [name]: value })}
              onChangeEnd={(value) => keep({ ...sizes, [name]: value })}
              style={styles.slider}
            />
            <StepButton aria-label={t('reader.aa.larger', { label })} onStep={step(1)} style={styles.step}>
              <Text style={[text.chip, { fontSize: 19 }]}>A+</Text>
            </StepButton>
          </View>
        );
      })}
      <SmallButton
        kind="quiet"
        label={t('reader.aa.reset')}
        onPress={() =>
          keep({
            arabic: QURAN_SIZE_LIMITS.arabic[2],
            translit: QURAN_SIZE_LIMITS.translit[2],
            translation: QURAN_SIZE_LIMITS.translation[2],
          })
        }
        style={styles.reset}
      />
    </>
  );
}

function Sample({ sizes }: { sizes: Sizes }) {
  const layers = settings.use((all) => ({
    script: scriptLayer(all),
    translit: [transliterationInUse(all), defaultLayer('transliteration')].find((id) => id !== 'off') ?? '',
    meaning: meaningTranslation(all),
  }));
  const arabic =
    quranText.ayah(layers.script?.id ?? '', ...FIRST_AYAH) || quranText.ayah('ar-madinah', ...FIRST_AYAH);
  const lines = (size: number, leading = 1.45) => ({
    fontSize: size,
    lineHeight: Math.round(size * leading),
  });
  return (
    <View style={styles.sample}>
      <Text
        style={[styles.arabic, lines(sizes.arabic, 1.9), { fontFamily: scriptFamily(layers.script?.font) }]}
      >
        {cutEndMark(arabic).body}
      </Text>
      <Text style={[text.body, lines(sizes.translit), { color: color.cream3 }]}>
        {quranText.ayah(layers.translit, ...FIRST_AYAH)}
      </Text>
      <Text style={[text.body, lines(sizes.translation)]}>
        {quranText.ayah(layers.meaning, ...FIRST_AYAH)}
      </Text>
    </View>
  );
}

type Check = { id: string; state: 'checking' | 'failed' };

/** The translations to choose from; one that the catalog added is fetched before it is taken. */
function useTranslations() {
  const { layers } = useContentList();
  const chosen = settings.use(meaningTranslation);
  const isNew = useNewContent({ of: 'layer', id: chosen });
  const [check, setCheck] = useState<Check | null>(null);

  const choose = (id: string) => {
    const take = () => {
      setCheck((now) => (now?.id === id ? null : now));
      settings.update((all) => withChosenTranslation(all, id));
      markContentChosen({ of: 'layer', id });
    };
    if (!isAddedContent('layer', id) || quranText.has(id)) {
      setCheck(null);
      take();
      return;
    }
    setCheck({ id, state: 'checking' });
    quranText.ensure([id], (came) => {
      setCheck((now) => {
        if (now?.id !== id) return now; // another one was chosen since
        if (came) queueMicrotask(take);
        return came ? null : { id, state: 'failed' };
      });
    });
  };
  return {
    scripts: layers.filter(({ kind, font: drawn }) => kind === 'arabic' && drawn),
    offered: layers.filter(({ kind }) => kind === 'translation'),
    chosen,
    check,
    isNew,
    choose,
  };
}

type TranslationsProps = Omit<ReturnType<typeof useTranslations>, 'scripts'> & { shown: boolean };

function Translations({ offered, chosen, check, isNew, choose, shown }: TranslationsProps) {
  const i18n = useI18n();
  const { t } = i18n;
  return (
    <View role="radiogroup" aria-label={t('reader.aa.translation')}>
      {offered.map((layer) => {
        const { id } = layer;
        const on = id === chosen;
        const state = check?.id === id ? check.state : null;
        const end =
          state === 'checking' ? t('player.reciter.checking') : on && shown ? t('reader.r2.aa.inUse') : '';
        return (
          <Pressable
            key={id}
            testID={`aa.translation.${id}`}
            role="radio"
            aria-checked={on}
            onPress={() => choose(id)}
            style={({ pressed }) => [styles.choice, pressed && { opacity: 0.7 }]}
          >
            <View style={[styles.dot, on && styles.dotOn]} />
            <View style={styles.choiceWords}>
              <Text style={[text.name, !on && { color: color.cream2 }]}>{contentName(layer, i18n)}</Text>
              {state === 'failed' && (
                <Text style={[text.help, { color: color.error }]}>{t('reader.aa.translation.failed')}</Text>
              )}
            </View>
            <Text style={[text.label, { color: color.aqua }]}>
              {end || (isNew('layer', id) ? t('content.badge.new') : '')}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  sample: { gap: 8, padding: 16, marginBottom: 8, borderRadius: 20, backgroundColor: ink.card },
  arabic: { textAlign: 'right', writingDirection: 'rtl', color: color.cream, fontFamily: font.arabic },
  size: { flexDirection: 'row', alignItems: 'center', minHeight: 52 },
  sizeName: { width: 104 },
  step: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  slider: { flex: 1 },
  reset: { alignSelf: 'flex-start', marginVertical: 6 },
  choice: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: ink.rule,
  },
  choiceWords: { flex: 1, minWidth: 0 },
  dot: { width: 18, height: 18, borderRadius: 9, borderWidth: 1.5, borderColor: color.cream3 },
  dotOn: { borderWidth: 5, borderColor: color.aqua },
});
