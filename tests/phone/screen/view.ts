/** A view as React Native passes it to the phone. A change never alters a view, but replaces it. */
export type View = {
  /** Stays the same when the view is replaced. */
  tag: number;
  name: string;
  props: Record<string, unknown>;
  children: View[];
  /** React's own reference to it. */
  handle: unknown;
};

/** Whether a view has a window of its own. */
export const isWindow = ({ name }: View) => name === 'RCTModalHostView';
export const isText = ({ name }: View) => name === 'RCTText' || name === 'AndroidTextInput';

/** The texts without the invisible characters that keep words on one line. */
export const textsOf = ({ props, children }: View): string[] =>
  [props.text, ...children.map((child) => textsOf(child).join(''))]
    .filter(Boolean)
    .map((words) => String(words).replaceAll('\u00a0', ' ').replaceAll('\u2060', ''));
