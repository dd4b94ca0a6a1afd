import { Stack } from 'expo-router';
import type { PropsWithChildren, ReactNode, Ref } from 'react';
import { ScrollView, type ScrollViewProps, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { fadingEdgeProps } from '@/src/platform/fading-edges';
import { usePageStyle } from './layout';
import { UserTextSize } from './UserTextSize';

type Props = PropsWithChildren<{
  title: string;
  testID: string;
  /** Stays visible below the scrolling page. */
  footer?: ReactNode;
  list?: Ref<ScrollView>;
  onLayout?: ScrollViewProps['onLayout'];
}>;

/** A scrolling page of settings with a title. */
export function RowsPage({ title, testID, footer, list, onLayout, children }: Props) {
  const { bottom } = useSafeAreaInsets();
  const page = usePageStyle();
  return (
    <>
      <Stack.Screen options={{ title }} />
      <ScrollView
        ref={list}
        testID={testID}
        onLayout={onLayout}
        keyboardShouldPersistTaps="handled"
        {...(footer ? fadingEdgeProps('end') : {})}
        contentContainerStyle={[page, { paddingBottom: 32 + (footer ? 0 : bottom) }]}
      >
        <UserTextSize>{children}</UserTextSize>
      </ScrollView>
      {footer && (
        <View style={[page, { paddingBottom: 14 + bottom }]}>
          <UserTextSize>{footer}</UserTextSize>
        </View>
      )}
    </>
  );
}
