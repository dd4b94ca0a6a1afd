/** One of the services that share the server's address: answers what belongs to it, and null to everything else. */
export type Service = (request: Request, url: URL) => Response | null | Promise<Response | null>;

/** A refusal with its reason, for programs and people alike. */
export const refuse = (status: number, reason: string) => Response.json({ error: reason }, { status });
