/** React Native's text, which grows with the system's text size. */
export { Text } from 'react-native';
