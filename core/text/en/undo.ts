export const undo = {
  'undo.action': 'Undo',
  'undo.done': 'Put back',
} as const;
