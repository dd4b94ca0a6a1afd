import type { ReloadAfter } from './reload.types';

export const reloadAfter: ReloadAfter = ({ name }) => {
  if (name !== 'AsyncRequireError') return false;
  // Without a network the browser would replace the app by a page of its own.
  fetch('/', { method: 'HEAD', cache: 'no-store' }).then(
    () => location.reload(),
    () => {},
  );
  return true;
};
