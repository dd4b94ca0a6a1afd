import type { Sharing } from './share.types';

export const share = {
  text: (text, title) => offer({ text, title }),
  file: async (address, { type, name, title }) => {
    const content = await fetch(address).then(
      (answer) => answer.blob(),
      () => null,
    );
    if (content === null) return false;
    const file = new File([content], name, { type });
    return (await offer({ files: [file], title })) || save(file);
  },
} satisfies Sharing;

/** Downloads the file, for browsers that can't share. */
function save(file: File) {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  return true;
}

async function offer(data: ShareData) {
  if (!navigator.canShare?.(data)) return false;
  try {
    await navigator.share(data);
    return true;
  } catch (error) {
    return (error as Error).name === 'AbortError'; // the user cancelled
  }
}
