export const size = {
  'size.gb': '{n} GB',
  'size.kb': '{n} KB',
  'size.mb': '{n} MB',
} as const;
