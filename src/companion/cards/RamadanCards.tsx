import { StyleSheet, View } from 'react-native';
import { iftarLineView, nightCardView } from '@/core/companion/prayer-cards';
import { Arabic, Card } from '@/src/companion/parts';
import { usePrayerView } from '@/src/companion/use-prayer-view';
import { Text } from '@/src/platform/text';
import { openReader } from '@/src/state/openers';
import { person } from '@/src/state/records';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** The words before eating, in the minutes around iftar. */
export function useIftarCard() {
  const records = person.use();
  const view = usePrayerView(
    (context, settings, i18n) => iftarLineView(context, settings, records, i18n),
    [records],
  );
  if (!view) return null;
  const { heading, arabic, name, line, reference } = view;
  return (
    <Card tone="gold" heading={heading} testID="companion.iftar">
      <View accessible role="group" aria-label={`${name}. ${line} ${reference}`} style={styles.centred}>
        <Arabic large>{arabic}</Arabic>
        <Text style={text.cardTitle}>{name}</Text>
        <Text style={text.body}>{line}</Text>
        <Text style={text.fine}>{reference}</Text>
      </View>
    </Card>
  );
}

/** One of the last ten nights, with its dua and something short to read. */
export function useNightCard() {
  const view = usePrayerView(nightCardView);
  if (!view) return null;
  const { heading, lead, leadReference, dua, reading } = view;
  const { transliteration, meaning, reference } = dua;
  return (
    <Card tone="gold" heading={heading} testID="companion.night">
      <View>
        <Text style={[text.lead, { color: color.cream }]}>{lead}</Text>
        <Text style={text.fine}>{leadReference}</Text>
      </View>
      <View accessible role="group" aria-label={`${transliteration}. ${meaning}. ${reference}`}>
        <Arabic>{dua.arabic}</Arabic>
        <Text style={text.body}>{transliteration}</Text>
        <Text style={[text.body, { color: color.cream }]}>{meaning}</Text>
        <Text style={text.fine}>{reference}</Text>
      </View>
      <Tap
        aria-label={`${reading.label}. ${reading.value}`}
        onPress={() => openReader({ n: String(reading.surah), ayah: String(reading.ayah), from: 'ramadan' })}
        style={styles.reading}
        pressedStyle={{ opacity: 0.7 }}
      >
        <View style={styles.words}>
          <Text style={text.label}>{reading.label}</Text>
          <Text style={text.detail}>{reading.value}</Text>
        </View>
        <Text style={text.link}>›</Text>
      </Tap>
    </Card>
  );
}

const styles = StyleSheet.create({
  centred: { alignItems: 'center' },
  reading: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingTop: 10,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: color.glassEdge,
  },
  // Beside each other where there is room for both.
  words: {
    flex: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: 10,
  },
});
