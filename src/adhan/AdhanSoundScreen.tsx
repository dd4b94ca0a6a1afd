import { useState } from 'react';
import { SoundSheet } from '@/src/adhan/SoundSheet';
import { goBackOrHome } from '@/src/state/openers';

/** The sheet by itself, over whatever screen lies below. */
export function AdhanSoundScreen() {
  const [open, setOpen] = useState(true);
  return <SoundSheet open={open} onClose={() => setOpen(false)} onGone={goBackOrHome} />;
}
