// Labels of the app's controls, and of screens that can't be shown.

export const kit = {
  'kit.browserSettings': 'Allow it in your browser: tap the icon beside the page’s address.',
  'kit.stepper.less': 'Decrease {label}',
  'kit.stepper.more': 'Increase {label}',
  'kit.time.am': 'AM',
  'kit.time.pm': 'PM',
  'kit.screen.failed': 'This screen could not be shown.',
  'kit.screen.retry': 'Try again',
  'kit.screen.nowhere': 'There is nothing here.',
  'kit.screen.home': 'Go to the home screen',
} as const;
