import { StyleSheet, View } from 'react-native';
import type { TabJump } from '@/core/quran-tab/jumps';
import { Text } from '@/src/platform/text';
import { Icon } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, radius } from '@/src/ui/theme';

/** A search result that opens an ayah, a page or a juz. */
export const JumpRowButton = ({ jump, onPress }: { jump: TabJump; onPress: (jump: TabJump) => void }) => (
  <Tap
    aria-label={`${jump.title}. ${jump.detail}`}
    onPress={() => onPress(jump)}
    style={styles.row}
    pressedStyle={{ opacity: 0.7 }}
  >
    <View style={styles.words}>
      <Text numberOfLines={1} style={text.name}>
        {jump.title}
      </Text>
      <Text numberOfLines={1} style={text.help}>
        {jump.detail}
      </Text>
    </View>
    <Icon name="chevronRight" size={20} color={color.aqua} />
  </Tap>
);

const styles = StyleSheet.create({
  row: {
    minHeight: 64,
    marginVertical: 5,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 9,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderRadius: radius.strip,
    borderColor: color.aqua,
    backgroundColor: 'rgba(11, 36, 51, 0.6)',
  },
  words: { flex: 1, minWidth: 0 },
});
