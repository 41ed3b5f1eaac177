import type { Plugin } from 'vite'
import { localConfiguration, preparePage } from '../common/pages/configuration.ts'

/**
 * Under `npx vite`, lets the client's page speak with a service that runs beside it: `npm run service -- --port 4610
 * --data DIR`, or the one that `KOVRA_SERVICE` names.
 */
export function serveWithService(service = process.env.KOVRA_SERVICE ?? 'http://127.0.0.1:4610'): Plugin {
  return {
    name: 'development-page',
    apply: 'serve',
    async transformIndexHtml(html, { path, server }) {
      const address = server?.resolvedUrls?.local[0]
      if (path !== '/index.html' || !address) return html
      // The service answers only pages that it knows of.
      await fetch(`${service}/_pages`, { method: 'POST', body: new URL(address).origin }).catch(() =>
        server.config.logger.warn(`The service at ${service} does not answer`),
      )
      return preparePage(html, localConfiguration(service))
    },
  }
}
