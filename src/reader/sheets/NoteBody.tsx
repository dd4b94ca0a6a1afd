import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Settings } from '@/core/document/document';
import { noteKey, noteText } from '@/core/document/reading';
import { NOTE_MAX_CHARS, NOTES_MAX } from '@/core/document/terms';
import { withNote } from '@/core/document/updaters';
import type { AyahRef } from '@/core/quran/units';
import { settings } from '@/src/state/settings';
import { toast, toastUndo } from '@/src/state/toast';
import { Button } from '@/src/ui/controls/Button';
import { TextField } from '@/src/ui/controls/TextField';
import { useI18n } from '@/src/ui/i18n';
import { FailedLine } from '@/src/ui/rows';
import { SheetFooter } from '@/src/ui/SheetFooter';

/** Edits the user's note on an ayah. */
export function NoteBody({ at: { surah, ayah }, onDone }: { at: AyahRef; onDone: () => void }) {
  const { t, number } = useI18n();
  const [before] = useState(() => settings.read().quran.notes[noteKey(surah, ayah)] ?? '');
  const [typed, setTyped] = useState(before);
  const [refused, setRefused] = useState('');

  /** Returns why the note couldn't be saved, or "". */
  const save = (note: string): string => {
    let full = false;
    const change = (now: Settings) => {
      const next = withNote(now, surah, ayah, note);
      full = next === now && note.trim() !== '';
      return next;
    };
    const saved = settings.update(change, { quiet: true });
    if (full) return t('reader.note.full', { n: number(NOTES_MAX) });
    return saved ? '' : t('settings.saveFailed.phone');
  };
  const keep = (note: string) => {
    const failed = save(note);
    if (failed) return setRefused(failed);
    setTyped(note);
    onDone();
    toast(t(note.trim() ? 'reader.toast.noteSaved' : 'reader.toast.noteRemoved'));
  };

  // A tap beside the sheet closes it, also one that was only meant to put the keyboard away.
  const offerUnsaved = useEffectEvent(() => {
    if (noteText(typed) === (settings.read().quran.notes[noteKey(surah, ayah)] ?? '')) return;
    toastUndo(t('reader.toast.noteNotSaved'), () => {
      const failed = save(typed);
      if (failed) toast(failed);
      return !failed;
    });
  });
  useEffect(() => () => offerUnsaved(), []);
  return (
    <View style={styles.body}>
      <TextField
        testID="note.field"
        label={t('reader.act.note')}
        placeholder={t('reader.note.placeholder')}
        value={typed}
        onChangeText={setTyped}
        maxLength={NOTE_MAX_CHARS}
        multiline
        numberOfLines={5}
        autoFocus
      />
      {refused !== '' && <FailedLine text={refused} />}
      <SheetFooter>
        <View style={styles.buttons}>
          {before !== '' && (
            <Button outlined label={t('reader.note.delete')} onPress={() => keep('')} style={styles.button} />
          )}
          <Button label={t('reader.note.save')} onPress={() => keep(typed)} style={styles.button} />
        </View>
      </SheetFooter>
    </View>
  );
}

const styles = StyleSheet.create({
  body: { gap: 16 },
  buttons: { flexDirection: 'row', gap: 10 },
  button: { flex: 1 },
});
