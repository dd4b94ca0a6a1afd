import { CameraView, useCameraPermissions } from 'expo-camera';
import { StyleSheet, View } from 'react-native';
import type { CodeCamera as Type } from './code-camera.types';
import { openPhoneSettings } from './links';
import { Text } from './text';

export const CodeCamera = (({ why, allow, textStyle, linkStyle, onCode }) => {
  const [permission, ask] = useCameraPermissions();
  if (permission?.granted)
    return (
      <CameraView
        facing="back"
        barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
        onBarcodeScanned={({ data }) => onCode(data)}
        style={styles.view}
      />
    );
  // After two refusals Android no longer shows its question.
  const askOrOpenSettings = async () => {
    const { granted } = await ask();
    if (!granted && !permission?.canAskAgain) await openPhoneSettings();
  };
  return (
    <View style={styles.asks}>
      <Text style={[textStyle, styles.text]}>{why}</Text>
      {permission && (
        <Text role="button" onPress={askOrOpenSettings} style={[linkStyle, styles.button]}>
          {allow}
        </Text>
      )}
    </View>
  );
}) satisfies Type;

const styles = StyleSheet.create({
  view: { width: '100%', aspectRatio: 1, borderRadius: 28, overflow: 'hidden' },
  asks: { gap: 20, paddingVertical: 40, alignItems: 'center' },
  text: { textAlign: 'center' },
  button: { padding: 14 },
});
