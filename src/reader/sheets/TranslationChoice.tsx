import { useRef, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { isAddedContent } from '@/core/content/list';
import { contentName } from '@/core/content/names';
import { meaningTranslation, translationInUse } from '@/core/document/layers';
import { withChosenTranslation } from '@/core/document/updaters';
import { catalogTextRefused, useContentList, useContentPickerAsk } from '@/src/content/catalog';
import { markContentChosen, useNewContent } from '@/src/content/new-content';
import { Text } from '@/src/platform/text';
import { ink } from '@/src/quran/inks';
import { quranText } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type Check = { id: string; state: 'checking' | 'failed' | 'refused' };

/** The translations to choose from, and those that a newer app could show. */
export function TranslationChoice() {
  const i18n = useI18n();
  const { t } = i18n;
  useContentPickerAsk();
  const { layers, held } = useContentList();
  const shown = settings.use((all) => translationInUse(all) !== 'off');
  const chosen = settings.use(meaningTranslation);
  const isNew = useNewContent({ of: 'layer', id: chosen });
  const { check, choose } = useChoice();
  return (
    <View role="radiogroup" aria-label={t('reader.aa.translation')}>
      {layers.map((layer) => {
        const { id, kind } = layer;
        if (kind !== 'translation') return null;
        const on = id === chosen;
        const state = check?.id === id ? check.state : null;
        const inUse = on && shown ? t('reader.r2.aa.inUse') : '';
        const badge = isNew('layer', id) ? t('content.badge.new') : '';
        return (
          <Row
            key={id}
            testID={`aa.translation.${id}`}
            name={contentName(layer, i18n)}
            on={on}
            trouble={state && state !== 'checking' ? t(`reader.aa.translation.${state}`) : ''}
            end={state === 'checking' ? t('player.reciter.checking') : inUse || badge}
            onPress={() => choose(id)}
          />
        );
      })}
      {held.map(({ of, meta }) =>
        of === 'layer' && meta.kind === 'translation' ? (
          <Row key={meta.id} name={contentName(meta, i18n)} end={t('content.badge.update')} />
        ) : null,
      )}
    </View>
  );
}

/** Downloads a translation from the catalog before choosing it. */
function useChoice() {
  const [check, setCheck] = useState<Check | null>(null);
  const last = useRef('');
  const take = (id: string) => {
    setCheck(null);
    settings.update((all) => withChosenTranslation(all, id));
    markContentChosen({ of: 'layer', id });
  };
  const choose = (id: string) => {
    if (check?.id === id && check.state === 'checking') return;
    last.current = id;
    if (!isAddedContent('layer', id) || quranText.has(id)) return take(id);
    setCheck({ id, state: 'checking' });
    quranText.ensure([id], (came) => {
      if (last.current !== id) return; // another one was chosen since
      if (came) take(id);
      else setCheck({ id, state: catalogTextRefused(id) ? 'refused' : 'failed' });
    });
  };
  return { check, choose };
}

type RowProps = {
  name: string;
  end: string;
  trouble?: string;
  on?: boolean;
  /** Absent if it can't be chosen. */
  onPress?: () => void;
  testID?: string;
};

const Row = ({ name, end, trouble = '', on = false, onPress, testID }: RowProps) => (
  <Pressable
    testID={testID}
    role="radio"
    aria-checked={on}
    aria-label={[name, end, trouble].filter(Boolean).join(', ')}
    disabled={!onPress}
    onPress={onPress}
    style={({ pressed }) => [styles.row, pressed && { opacity: 0.7 }, !onPress && { opacity: 0.5 }]}
  >
    <View style={[styles.dot, on && styles.dotOn]} />
    <View style={styles.words}>
      <Text style={[text.name, !on && { color: color.cream2 }]}>{name}</Text>
      {trouble !== '' && <Text style={[text.help, { color: color.error }]}>{trouble}</Text>}
    </View>
    <Text style={[text.label, { color: color.aqua }]}>{end}</Text>
  </Pressable>
);

const styles = StyleSheet.create({
  row: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: ink.rule,
  },
  words: { flex: 1, minWidth: 0 },
  dot: { width: 18, height: 18, borderRadius: 9, borderWidth: 1.5, borderColor: color.cream3 },
  dotOn: { borderWidth: 5, borderColor: color.aqua },
});
