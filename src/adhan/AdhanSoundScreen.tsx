import { useState } from 'react';
import { goBackOrHome } from '@/src/state/openers';
import { SoundSheet } from './SoundSheet';

/** The sheet by itself, over whatever screen lies below. */
export function AdhanSoundScreen() {
  const [open, setOpen] = useState(true);
  return <SoundSheet open={open} onClose={() => setOpen(false)} onGone={goBackOrHome} />;
}
