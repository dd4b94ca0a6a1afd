const STEPS: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };
const PRESSED_BY_SPACE = '[role="switch"], [role="checkbox"], [role="radio"], [role="tab"]';
const CHOICE = '[role="radio"], [role="tab"]';

/** Switches, boxes and choices are plain elements here, so the keys that people use on them are added. */
export function addChoiceKeys() {
  document.addEventListener('keydown', (event) => {
    const target = event.target as HTMLElement;
    if (event.defaultPrevented || target.getAttribute('aria-disabled') === 'true') return;
    if (event.key === ' ' && target.matches(PRESSED_BY_SPACE)) {
      event.preventDefault(); // or the page scrolls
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
