import type { ReactNode } from 'react';
import { Text } from '@/src/platform/text';
import { font } from './theme';

/** Draws ﷺ, the sign of the blessing upon the Prophet, in the Arabic font, the only one that has it. */
export function blessed(words: string): ReactNode {
  const [before, ...others] = words.split('ﷺ');
  if (others.length === 0) return words;
  return (
    <>
      {before}
      {others.map((after) => (
        <Text key={after}>
          <Text style={{ fontFamily: font.arabic }}>ﷺ</Text>
          {after}
        </Text>
      ))}
    </>
  );
}
