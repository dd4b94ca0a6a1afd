// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { interceptBrowserBack, watchBrowserBack } from './browser-back.web';

test('a form still holds the browser’s Back after the form before it has closed', () => {
  watchBrowserBack();
  const closeFirst = interceptBrowserBack(() => false);
  const ask = vi.fn(() => true);
  interceptBrowserBack(ask);
  closeFirst();
  window.dispatchEvent(new PopStateEvent('popstate'));
  expect(ask).toHaveBeenCalledOnce();
});
