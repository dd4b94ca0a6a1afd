import { type ModalProps, Modal as NativeModal } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import type { Modal as Type } from './modal.types';
import { useOpenModal } from './open-modals';

export const Modal = (({ onBack, onLink = onBack, children }) => {
  useOpenModal(onLink);
  return (
    <NativeModal
      visible
      transparent
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      supportedOrientations={EVERY_ORIENTATION}
      onRequestClose={onBack}
    >
      <GestureHandlerRootView style={{ flex: 1 }}>{children}</GestureHandlerRootView>
    </NativeModal>
  );
}) satisfies Type;

const EVERY_ORIENTATION: ModalProps['supportedOrientations'] = [
  'portrait',
  'portrait-upside-down',
  'landscape',
  'landscape-left',
  'landscape-right',
];
