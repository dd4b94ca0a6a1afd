/**
 * Android's own dialogs (`DialogModule.kt` of React Native). One stands in front of the app until the user presses one of
 * its buttons, or goes back.
 */
export function makeDialogs() {
  let open: { buttons: Map<string, number>; answer: Answer } | null = null;
  const close = (action: string, button?: number) => {
    const { answer } = open ?? {};
    open = null;
    answer?.(action, button);
    return answer !== undefined;
  };
  const turbo = () => ({
    DialogManagerAndroid: {
      getConstants: () => ({ buttonClicked: 'buttonClicked', dismissed: 'dismissed', ...BUTTONS }),
      showAlert: (words: Record<string, string>, _failed: unknown, answer: Answer) => {
        close('dismissed');
        const buttons = Object.entries(BUTTONS).map(([name, button]) => [words[name], button] as const);
        open = { buttons: new Map(buttons), answer };
      },
    },
  });
  /** Presses a button. False if no dialog has it. */
  const press = (label: string) => {
    const button = open?.buttons.get(label);
    return button !== undefined && close('buttonClicked', button);
  };
  const end = () => {
    open = null;
  };
  return { turbo, end, press, dismiss: () => close('dismissed') };
}

type Answer = (action: string, button?: number) => void;

const BUTTONS = { buttonPositive: -1, buttonNegative: -2, buttonNeutral: -3 };
