/** How long `stop` waits for an answer once everything was sent. */
const ANSWER_MS = 10_000;

/**
 * Sends bytes, and notifies the progress. `end` rejects if there is no answer. Once everything was sent, `stop` lets the
 * service answer first: it may be storing the bytes, and would still do so after anything that is asked of it now.
 */
export function upload(
  address: string,
  headers: Record<string, string>,
  body: Uint8Array,
  notify: (sent: number) => void,
) {
  const request = new XMLHttpRequest();
  let sent = 0;
  const end = new Promise<{ status: number; text: string }>((answer, fail) => {
    request.open('POST', address);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.upload.onprogress = ({ loaded }) => {
      sent = loaded;
      notify(loaded);
    };
    request.onload = () => answer({ status: request.status, text: request.responseText });
    request.onerror = request.onabort = request.ontimeout = () => fail(new Error('no answer'));
    request.send(body as Uint8Array<ArrayBuffer>);
  });
  const stop = () => {
    if (sent < body.length) request.abort();
    else setTimeout(() => request.abort(), ANSWER_MS);
  };
  return { end, stop };
}
