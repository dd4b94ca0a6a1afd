import type { Sharing } from './share.types';

export const share = {
  text: (text, title) => offer({ text, title }),
  file: async (address, { type, name, title }) => {
    const content = await fetch(address).then(
      (answer) => answer.blob(),
      () => null,
    );
    return content !== null && offer({ files: [new File([content], name, { type })], title });
  },
} satisfies Sharing;

async function offer(data: ShareData) {
  if (!navigator.canShare?.(data)) return false;
  try {
    await navigator.share(data);
    return true;
  } catch (error) {
    return (error as Error).name === 'AbortError'; // the user thought better of it
  }
}
