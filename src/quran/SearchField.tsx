import type { Ref } from 'react';
import { StyleSheet, type TextInput, type TextInputProps, View } from 'react-native';
import { TextField } from '@/src/ui/controls/TextField';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { color } from '@/src/ui/theme';

type Props = Pick<TextInputProps, 'onFocus' | 'onBlur'> & {
  query: string;
  onQuery: (query: string) => void;
  placeholder: string;
  ref?: Ref<TextInput>;
};

/** Looks for surahs and places in the Quran. */
export function SearchField({ query, onQuery, ...input }: Props) {
  const { t } = useI18n();
  return (
    <View>
      <TextField
        label={t('qtab.search.label')}
        icon="search"
        value={query}
        onChangeText={onQuery}
        autoCorrect={false}
        autoCapitalize="none"
        spellCheck={false}
        returnKeyType="search"
        clearButtonMode="never"
        roomAfter={46}
        {...input}
      />
      {query !== '' && (
        <Tap
          aria-label={t('qtab.search.clear')}
          hitSlop={8}
          onPress={() => onQuery('')}
          style={styles.clear}
          pressedStyle={{ opacity: 0.6 }}
        >
          <Icon name="close" size={18} color={color.cream2} />
        </Tap>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  clear: {
    position: 'absolute',
    right: 6,
    top: 0,
    bottom: 0,
    width: 40,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
