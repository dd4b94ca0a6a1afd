import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { contentName } from '@/core/content/names';
import { type QuranSettings, withQuran } from '@/core/document/document';
import {
  meaningTranslation,
  scriptLayer,
  translationInUse,
  transliterationInUse,
  withTranslationToggled,
  withTransliterationToggled,
} from '@/core/document/layers';
import type { ReadMode } from '@/core/document/terms';
import { useContentList } from '@/src/content/catalog';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { Segmented } from '@/src/ui/controls/Segmented';
import { useI18n } from '@/src/ui/i18n';
import { Panel } from '@/src/ui/Panel';
import { HelpText, SwitchRow } from '@/src/ui/rows';
import { text } from '@/src/ui/text-styles';
import { tajweedKey } from '../page/TajweedRail';
import { Label } from './parts';
import { TextSizes } from './TextSizes';
import { TranslationChoice } from './TranslationChoice';

type Props = {
  mode: ReadMode;
  onMode: (mode: ReadMode) => void;
  /** Explains the colours of the printed pages, which differ from those of the app. */
  printKey?: boolean;
};

/** The options for reading the Quran: mode, sizes, translation, colours and script. */
export function TextBody({ mode, onMode, printKey = false }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const { tajweed, sizes } = settings.use(({ quran }) => quran);
  const translitShown = settings.use((all) => transliterationInUse(all) !== 'off');
  const [lastTranslit] = useState(() => transliterationInUse(settings.read()));
  const translationShown = settings.use((all) => translationInUse(all) !== 'off');
  const script = settings.use((all) => scriptLayer(all)?.id ?? '');
  const { layers } = useContentList();
  const scripts = layers.filter(({ kind, font }) => kind === 'arabic' && font);
  const meaning = settings.use(meaningTranslation);
  const translation = layers.find(({ id }) => id === meaning);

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
      <Note>{t(mode === 'page' ? 'reader.aa.page.note' : 'reader.aa.verse.note')}</Note>

      <Label>{t('reader.aa.sizes')}</Label>
      <TextSizes stored={sizes} onSizes={(next) => change({ sizes: next })} />

      <Panel>
        <SwitchRow
          testID="aa.translit"
          title={t('reader.aa.translit')}
          on={translitShown}
          onToggle={() => settings.update((all) => withTransliterationToggled(all, lastTranslit))}
        />
        <SwitchRow
          testID="aa.translation"
          title={
            translation
              ? t('reader.aa.translation.named', { name: contentName(translation, i18n) })
              : t('reader.aa.translation')
          }
          on={translationShown}
          onToggle={() => settings.update(withTranslationToggled)}
        />
      </Panel>
      <TranslationChoice />
      <Note>{t('reader.r2.aa.kept')}</Note>

      <Label>{t('reader.aa.tajweed')}</Label>
      <Panel>
        <SwitchRow
          testID="aa.tajweed"
          title={t('reader.aa.tajweed.switch')}
          on={tajweed}
          onToggle={() => change({ tajweed: !tajweed })}
        />
      </Panel>
      {tajweed && (
        <>
          <View testID="aa.tajweed.key" style={styles.key}>
            {tajweedKey(printKey).map(({ ink, name }) => (
              <View key={ink} style={styles.colour}>
                <View style={[styles.dot, { backgroundColor: ink }]} />
                <Text style={[text.detail, styles.rule]}>{t(name)}</Text>
              </View>
            ))}
          </View>
          <Note>{t(printKey ? 'reader.aa.tajweed.note.print' : 'reader.aa.tajweed.note')}</Note>
        </>
      )}

      {scripts.length > 1 && (
        <>
          <Label>{t('reader.aa.script')}</Label>
          <Segmented
            label={t('reader.aa.script')}
            options={scripts.map((layer) => ({ value: layer.id, label: contentName(layer, i18n) }))}
            value={script}
            onChange={(id) => change({ script: id })}
          />
          <Note>{t('reader.aa.script.note')}</Note>
        </>
      )}
    </View>
  );
}

/** Explains what is above it. */
const Note = ({ children }: { children: string }) => (
  <View style={styles.note}>
    <HelpText>{children}</HelpText>
  </View>
);

const styles = StyleSheet.create({
  note: { paddingTop: 8 },
  key: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 10, paddingTop: 16, paddingBottom: 6 },
  colour: { width: '50%', flexDirection: 'row', gap: 10, paddingRight: 10 },
  dot: { width: 10, height: 10, borderRadius: 5, marginTop: 5 },
  rule: { flex: 1 },
});
