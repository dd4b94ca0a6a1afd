import { TextInput as PlainInput, type TextInputProps } from 'react-native';
import { useFontScale } from './font-scale';
import { enlarged } from './text-size';

type Props = TextInputProps & { ref?: React.Ref<PlainInput> };

export function TextInput({ style, ...input }: Props) {
  return <PlainInput style={enlarged(style, useFontScale())} {...input} />;
}
