/** React Native's text field, whose text grows with the system's text size. */
export { TextInput } from 'react-native';
