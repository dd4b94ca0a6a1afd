import { Alert } from 'react-native';
import type { OpenDialog, ShowDialog } from './dialog.types';

export const showDialog = ((question) =>
  new Promise((answer) => {
    const buttons = question.buttons.map((button) => ({
      text: button.label,
      style: button.role,
      onPress: () => answer(button.answer),
    }));
    Alert.alert(question.title, question.message, buttons, {
      cancelable: true,
      onDismiss: () => answer(null),
    });
  })) satisfies ShowDialog;

/** Never set: the phone draws its own dialogs. */
export const useOpenDialog = (): OpenDialog | undefined => undefined;
