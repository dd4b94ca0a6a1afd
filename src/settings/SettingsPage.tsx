import { Stack } from 'expo-router';
import type { PropsWithChildren } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ChosenTextSize } from '@/src/ui/ChosenTextSize';
import { GUTTER, page } from '@/src/ui/page';

/** A page of settings under its title. */
export function SettingsPage({
  title,
  testID,
  children,
}: PropsWithChildren<{ title: string; testID: string }>) {
  const { bottom } = useSafeAreaInsets();
  return (
    <>
      <Stack.Screen options={{ title }} />
      <ScrollView
        testID={testID}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[page, styles.content, { paddingBottom: 32 + bottom }]}
      >
        <ChosenTextSize>{children}</ChosenTextSize>
      </ScrollView>
    </>
  );
}

const styles = StyleSheet.create({ content: { paddingHorizontal: GUTTER } });
