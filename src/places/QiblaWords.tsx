import { Text as PlainText, Pressable, StyleSheet, View } from 'react-native';
import type { QiblaView } from '@/core/places/qibla-view';
import { FitText } from '@/src/platform/fit-text';
import { Text } from '@/src/platform/text';
import { Button } from '@/src/ui/controls/Button';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { color, font, tabular, textEdge } from '@/src/ui/theme';

type TitleProps = {
  place: string;
  /** Asked in the place's line while the user may have left it. */
  question?: { text: string; onPress: () => void };
};

export function QiblaTitle({ place, question }: TitleProps) {
  const { t } = useI18n();
  return (
    <>
      <Text role="heading" style={[text.heading, textEdge]}>
        {t('tab.qibla')}
      </Text>
      {question ? (
        <Pressable role="button" hitSlop={12} onPress={question.onPress}>
          <FitText least={0.6} style={[text.body, styles.centred, styles.link]}>
            {question.text}
          </FitText>
        </Pressable>
      ) : (
        <FitText least={0.6} style={[text.body, styles.centred]}>
          {place}
        </FitText>
      )}
    </>
  );
}

/** Where the phone points. The row keeps its height while that isn't known. */
export const QiblaHeading = ({ row }: { row: QiblaView['headingRow'] }) => (
  <View
    testID="qibla.heading"
    accessible={row !== null}
    role={row ? 'img' : undefined}
    aria-label={row?.spoken}
    style={styles.heading}
  >
    {row && (
      <PlainText allowFontScaling={false} style={styles.degrees}>
        {row.degrees} <PlainText style={styles.point}>{row.point}</PlainText>
      </PlainText>
    )}
  </View>
);

/** Screen readers say each change, so that the user can turn to the qibla by ear. */
export function QiblaStatus({ view: { status, facing } }: { view: Pick<QiblaView, 'status' | 'facing'> }) {
  if (!status) return null;
  return (
    <LiveText testID="qibla.status" style={[text.sign, styles.status, facing && { color: color.aqua }]}>
      {status}
    </LiveText>
  );
}

export function QiblaFacts({ facts }: Pick<QiblaView, 'facts'>) {
  const { t } = useI18n();
  return (
    <Glass strip style={styles.facts} testID="qibla.facts">
      <Fact value={facts.bearing} label={t('qibla.fromNorth')} />
      <View style={styles.hairline} />
      <Fact value={facts.distance} label={t('qibla.kmToKaaba')} />
    </Glass>
  );
}

function Fact({ value, label }: { value: string; label: string }) {
  return (
    <View accessible role="group" aria-label={`${value} ${label}`} style={styles.fact}>
      <Text style={text.bigFigure}>{value}</Text>
      <Text style={[text.help, styles.label]}>{label}</Text>
    </View>
  );
}

type NotesProps = Pick<QiblaView, 'notes'> & { onAllow: () => void };

export function QiblaNotes({ notes, onAllow }: NotesProps) {
  const { t } = useI18n();
  return notes.map(({ note, text: words }) => {
    if (note === 'magnetic') {
      return (
        <Pressable key={note} role="button" hitSlop={8} onPress={onAllow} style={styles.note}>
          <Text style={[text.detail, styles.centred, styles.link]}>{words}</Text>
        </Pressable>
      );
    }
    return (
      <View key={note} testID={`qibla.${note}`} style={styles.note}>
        <Text style={[text.detail, styles.centred]}>{words}</Text>
        {note === 'allow' && <Button label={t('qibla.allow')} onPress={onAllow} style={styles.allow} />}
      </View>
    );
  });
}

const styles = StyleSheet.create({
  centred: { ...textEdge, textAlign: 'center' },
  heading: { height: 30, marginTop: 8, justifyContent: 'center' },
  degrees: { color: color.cream, fontFamily: font.numeral, fontSize: 26, lineHeight: 30, ...tabular },
  point: { color: color.goldLine, fontFamily: font.caps, fontSize: 18 },
  status: { ...textEdge, marginTop: 14, textAlign: 'center' },
  facts: { flexDirection: 'row', width: '100%', maxWidth: 400, marginTop: 16, paddingVertical: 10 },
  hairline: { width: StyleSheet.hairlineWidth, backgroundColor: color.glassEdge },
  fact: { flex: 1, alignItems: 'center', paddingHorizontal: 8 },
  label: { textAlign: 'center' },
  note: { maxWidth: 344, marginTop: 12, alignItems: 'center', gap: 10 },
  link: { color: color.aqua, textDecorationLine: 'underline' },
  allow: { alignSelf: 'center', minWidth: 220 },
});
