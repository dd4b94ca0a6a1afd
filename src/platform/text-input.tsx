/** React Native's text field, which follows the system's text size. */
export { TextInput } from 'react-native';
