import { Alert } from 'react-native';
import type { Ask, Asked } from './dialog.types';

export const ask = ((question) =>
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
  })) satisfies Ask;

/** Never set: the phone draws its own dialogs. */
export const useAsked = (): Asked | undefined => undefined;
