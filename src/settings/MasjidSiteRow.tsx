import { useState } from 'react';
import { type RowOf, rowHelp } from '@/core/settings/rows';
import { createSiteImport } from '@/core/settings/site-import';
import { TextRow } from './TextRow';
import type { SettingsTarget } from './target';

/** Lets the user follow a masjid by its website, and shows the progress. */
export function MasjidSiteRow({ row, target }: { row: RowOf<'masjidUrl'>; target: SettingsTarget }) {
  const { context, apply } = target;
  const [status, setStatus] = useState('');
  const [read] = useState(() =>
    createSiteImport({ readSite: row.readSite, save: (change) => apply(change, row), say: setStatus }),
  );
  return (
    <TextRow
      row={row}
      value={target.use(row.get)}
      help={target.use((settings) => status || rowHelp(row, settings))}
      onText={(address) => read(address, target.read(), context)}
      input={{ inputMode: 'url', autoCapitalize: 'none', autoCorrect: false, returnKeyType: 'go' }}
    />
  );
}
