export const kit = {
  'kit.stepper.less': 'Decrease {label}',
  'kit.stepper.more': 'Increase {label}',
  'kit.time.am': 'AM',
  'kit.time.pm': 'PM',
} as const;
