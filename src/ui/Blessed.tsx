import { Text } from '@/src/platform/text';
import { font } from './theme';

/** Text that may contain ﷺ, the sign of the blessing upon the Prophet, which only the Arabic font has. */
export const Blessed = ({ children }: { children: string }) => {
  const [before, ...others] = children.split('ﷺ');
  return (
    <>
      {before}
      {others.map((words) => (
        <Text key={words}>
          <Text style={{ fontFamily: font.arabic }}>ﷺ</Text>
          {words}
        </Text>
      ))}
    </>
  );
};
