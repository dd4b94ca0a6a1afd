import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { color } from '@/src/ui/theme';
import { TextField } from './TextField';

type Props = Omit<ComponentProps<typeof TextField>, 'value' | 'onChangeText' | 'icon'> & {
  query: string;
  onQuery: (query: string) => void;
};

/** A search field with a button that clears it. */
export function SearchField({ query, onQuery, style, ...input }: Props) {
  const { t } = useI18n();
  return (
    <View style={style}>
      <TextField
        icon="search"
        value={query}
        onChangeText={onQuery}
        autoCorrect={false}
        autoCapitalize="none"
        spellCheck={false}
        returnKeyType="search"
        clearButtonMode="never"
        roomAfter={50}
        {...input}
      />
      {query !== '' && (
        <Tap
          aria-label={t('qtab.search.clear')}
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
    right: 4,
    top: 0,
    bottom: 0,
    width: 44,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
