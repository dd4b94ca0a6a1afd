const STEPS: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };
const PRESSED_BY_SPACE = '[role="switch"], [role="checkbox"], [role="radio"], [role="tab"]';
const CHOICE = '[role="radio"], [role="tab"]';

/** Lets Space and the arrow keys work on switches, checkboxes and choices, which are plain elements in the browser. */
export function addChoiceKeys() {
  document.addEventListener('keydown', (event) => {
    const target = event.target as HTMLElement;
    if (event.defaultPrevented || target.getAttribute('aria-disabled') === 'true') return;
    if (event.key === ' ' && target.matches(PRESSED_BY_SPACE)) {
      event.preventDefault(); // else the page scrolls
      target.click();
    } else if (event.key in STEPS && target.matches(CHOICE)) {
      const all = target
        .closest('[role="radiogroup"], [role="tablist"]')
        ?.querySelectorAll<HTMLElement>(CHOICE);
      if (!all) return;
      event.preventDefault();
      const next = all[(Array.from(all).indexOf(target) + STEPS[event.key] + all.length) % all.length];
      next.focus();
      next.click();
    }
  });
}
