import { Children, type PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';
import { Glass } from './Glass';
import { color } from './theme';

/** Rows under each other, with a thin rule between them. */
export const Panel = ({ children }: PropsWithChildren) => (
  <Glass strip style={styles.panel}>
    {Children.toArray(children).map((row, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: only the rule's place counts
      <View key={index}>
        {index > 0 && <View style={styles.rule} />}
        {row}
      </View>
    ))}
  </Glass>
);

const styles = StyleSheet.create({
  panel: { overflow: 'hidden' },
  rule: { height: StyleSheet.hairlineWidth, marginHorizontal: 18, backgroundColor: color.glassEdge },
});
