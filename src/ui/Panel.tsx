import { Children, type PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';
import { Glass } from './Glass';
import { color } from './theme';

/** A panel of rows with a thin line between them. */
export const Panel = ({ children }: PropsWithChildren) => (
  <Glass strip style={styles.panel}>
    {Children.map(Children.toArray(children), (row, index) => (
      <View>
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
