import { useEffect } from 'react';
import { type ModalProps, Modal as NativeModal } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { announce } from './announce';
import type { Modal as Type } from './modal.types';
import { useOpenModal } from './open-modals';

export const Modal = (({ label, onBack, onLink = onBack, children }) => {
  useOpenModal(onLink);
  useEffect(() => {
    if (label) announce(label); // Android's own window has no name
  }, [label]);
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
