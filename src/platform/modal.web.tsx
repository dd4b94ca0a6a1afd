import { useEffect, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { announce } from './announce';
import { useBack } from './back';
import type { Modal as Type } from './modal.types';
import { useOpenModal } from './open-modals';

// The browser's own dialog keeps the focus inside and disables everything behind it. It is rendered outside of the app,
// since drag handlers behind it would otherwise get the drags on the dialog.
export const Modal = (({ label, onBack, onLink = onBack, children }) => {
  const box = useRef<HTMLDialogElement>(null);
  useBack(true, onBack);
  useOpenModal(onLink);
  useLayoutEffect(() => {
    const dialog = box.current;
    dialog?.showModal();
    dialog?.focus(); // else the first button would have the focus
    return () => dialog?.close(); // returns the focus
  }, []);
  const told = useRef(label); // screen readers say the first one when the dialog takes the focus
  useEffect(() => {
    if (label && label !== told.current) announce(label);
    told.current = label;
  }, [label]);
  return createPortal(
    <dialog
      ref={box}
      aria-label={label}
      tabIndex={-1}
      style={cover}
      onCancel={(event) => event.preventDefault()}
    >
      {children}
    </dialog>,
    document.body,
  );
}) satisfies Type;

const cover = {
  display: 'flex',
  flexDirection: 'column',
  width: '100vw',
  height: '100dvh',
  maxWidth: 'none',
  maxHeight: 'none',
  padding: 0,
  border: 0,
  outline: 'none',
  overflow: 'hidden',
  background: 'none',
} as const;
