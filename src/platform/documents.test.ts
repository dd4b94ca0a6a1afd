import { expect, test } from 'vitest';
import { openDocument, readDocument } from './documents.web';

test('a document answers in the same call once it has been opened', async () => {
  expect(readDocument('en')).toBeNull();
  const opening = openDocument('en');
  expect(readDocument('en')).toBeNull();
  expect(await opening).toBe(true);
  expect(readDocument('en')?.surahs).toHaveLength(114);
  expect(readDocument('ar')).toBeNull();
});
