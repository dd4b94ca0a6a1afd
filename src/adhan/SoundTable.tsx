import { Pressable, StyleSheet, View } from 'react-native';
import type { SoundChoice, SoundSheetView } from '@/core/adhan/sound-view';
import type { AdhanSound } from '@/core/document/terms';
import type { FardPrayer } from '@/core/prayer/terms';
import { FitText } from '@/src/platform/fit-text';
import { Text } from '@/src/platform/text';
import { SIGN_INK, SoundSign } from '@/src/ui/SoundSign';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';

type Props = Pick<SoundSheetView, 'heads' | 'rows' | 'all' | 'enabled'> & {
  onChoose: (which: FardPrayer | 'all', sound: AdhanSound) => void;
};

/** Each prayer with its three sounds, and all of them at once. */
export const SoundTable = ({ heads, rows, all, enabled, onChoose }: Props) => (
  <View>
    <View testID="sound-sheet.heads" aria-hidden style={styles.heads}>
      <View style={styles.words} />
      <View style={styles.tri}>
        {heads.map((head) => (
          <View key={head} style={styles.column}>
            <FitText scaleCap={1.3} style={styles.head}>
              {head}
            </FitText>
          </View>
        ))}
      </View>
    </View>
    {rows.map(({ prayer, name, time, focus, choices }) => (
      <View key={prayer} testID={`sound-sheet.row.${prayer}`} style={styles.row}>
        <View style={styles.words}>
          <Text style={[text.smallName, focus && styles.focus]}>{name}</Text>
          <Text style={[text.help, tabular, focus && styles.focus]}>{time}</Text>
        </View>
        <SoundChoices
          id={prayer}
          label={name}
          choices={choices}
          enabled={enabled}
          onChoose={(sound) => onChoose(prayer, sound)}
        />
      </View>
    ))}
    <View style={[styles.row, styles.last]}>
      <Text style={[text.label, styles.words, { color: color.cream2 }]}>{all.label}</Text>
      <SoundChoices
        id="all"
        label={all.label}
        choices={all.choices}
        enabled={enabled}
        onChoose={(sound) => onChoose('all', sound)}
      />
    </View>
  </View>
);

type SoundChoicesProps = {
  id: FardPrayer | 'all';
  label: string;
  choices: SoundChoice[];
  enabled: boolean;
  onChoose: (sound: AdhanSound) => void;
};

/** Each choice stands under the head of its column. */
const SoundChoices = ({ id, label, choices, enabled, onChoose }: SoundChoicesProps) => (
  <View role="radiogroup" aria-label={label} style={[styles.tri, !enabled && styles.faded]}>
    {choices.map(({ sound, a11y, selected }) => (
      <Pressable
        key={sound}
        role="radio"
        aria-label={a11y}
        aria-checked={selected}
        aria-disabled={!enabled}
        disabled={!enabled}
        onPress={() => onChoose(sound)}
        style={({ pressed }) => [
          styles.column,
          styles.choice,
          selected && { borderColor: SIGN_INK[sound], backgroundColor: `${SIGN_INK[sound]}24` },
          pressed && styles.pressed,
        ]}
      >
        <SoundSign
          sound={sound}
          ink={selected ? undefined : color.cream3}
          testID={`sound-sheet.sign.${id}.${sound}`}
        />
      </Pressable>
    ))}
  </View>
);

const GAP = 8;

const styles = StyleSheet.create({
  heads: { flexDirection: 'row', gap: GAP, marginTop: 24, marginBottom: 4 },
  words: { flex: 2 },
  tri: { flex: 3, flexDirection: 'row', gap: GAP },
  column: { flex: 1 },
  head: { ...text.label, letterSpacing: 0.8, textAlign: 'center' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: GAP,
    paddingVertical: 7,
  },
  focus: { color: color.gold },
  last: { marginTop: 6, paddingTop: 14, borderTopWidth: 1, borderColor: color.glassEdge },
  choice: {
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 14,
    borderColor: color.glassEdge,
  },
  faded: { opacity: 0.45 },
  pressed: { opacity: 0.7 },
});
