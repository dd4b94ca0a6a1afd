import { type Settings, withQuran } from '@/core/document/document';
import type { StoredDocument } from '@/core/document/stored-document';
import type { ReadMode } from '@/core/document/terms';

export const withReadMode = (settings: Settings, readMode: ReadMode): Settings =>
  settings.quran.readMode === readMode ? settings : withQuran(settings, { readMode });

/** Page by page or verse by verse: as the reader was opened, until the user chooses; then as the settings say. */
export class ModeChoice {
  constructor(
    private readonly settings: Pick<StoredDocument<Settings>, 'read' | 'update'>,
    /** The mode that the link or route asked for, or null. */
    public requested: ReadMode | null,
  ) {}

  current = (): ReadMode => this.requested ?? this.settings.read().quran.readMode;

  /** Stores the user's choice. If that fails, it still holds for this reader. */
  choose(mode: ReadMode) {
    this.requested = mode;
    if (this.settings.update((all) => withReadMode(all, mode))) this.requested = null;
  }
}
