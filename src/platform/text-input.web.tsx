import { TextInput as PlainInput, type TextInputProps } from 'react-native';
import { useFontScale } from './font-scale';
import { scaledTextStyle } from './text-size';

type Props = TextInputProps & { ref?: React.Ref<PlainInput> };

export function TextInput({ style, maxFontSizeMultiplier, ...input }: Props) {
  const scale = Math.min(useFontScale(), maxFontSizeMultiplier || Number.POSITIVE_INFINITY);
  return <PlainInput style={scaledTextStyle(style, scale)} {...input} />;
}
