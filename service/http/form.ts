import type { ServiceRequest } from './exchange'

/** The fields and files of a posted form, or null when the body is none. */
export async function readForm({ headers, body }: ServiceRequest): Promise<FormData | null> {
  const type = headers['content-type']
  if (!type?.startsWith('multipart/form-data')) return null
  try {
    return await new Response(body as Uint8Array<ArrayBuffer>, {
      headers: { 'content-type': type },
    }).formData()
  } catch {
    return null
  }
}
