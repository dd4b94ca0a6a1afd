/** Sends bytes, and notifies the progress. `end` rejects if there is no answer. */
export function upload(
  address: string,
  headers: Record<string, string>,
  body: Uint8Array,
  notify: (sent: number) => void,
) {
  const request = new XMLHttpRequest();
  const end = new Promise<{ status: number; text: string }>((answer, fail) => {
    request.open('POST', address);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.upload.onprogress = ({ loaded }) => notify(loaded);
    request.onload = () => answer({ status: request.status, text: request.responseText });
    request.onerror = request.onabort = request.ontimeout = () => fail(new Error('no answer'));
    request.send(body as Uint8Array<ArrayBuffer>);
  });
  return { end, stop: () => request.abort() };
}
