/** One of the services on the server's address. Returns null for requests that aren't for it. */
export type Service = (request: Request, url: URL) => Response | null | Promise<Response | null>;

/** An error response with its reason. */
export const errorResponse = (status: number, reason: string) => Response.json({ error: reason }, { status });
