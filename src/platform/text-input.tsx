import { Keyboard } from 'react-native';

// Android leaves a field focused when the user closes the keyboard: what they typed would wait for the field's end.
Keyboard.addListener('keyboardDidHide', () => Keyboard.dismiss());

/** React Native's text field, which follows the system's text size. */
export { TextInput } from 'react-native';
