import { API_PATH, FILES_PATH } from '../../clients/protocol';
import { WEB_FOLDER } from '../../scripts/buildWeb.mjs';
import { createHttp, serveWebApp } from '../../server/core/http';
import type { TestServer } from '../../server/testing';

/**
 * Stops the server. The app's page comes all the same, as where the connection is lost right after it. Gives what brings
 * the server back.
 */
export async function beginOutage(server: TestServer) {
  await server.stop();
  const pages = await createHttp();
  pages.addHook('onRequest', async ({ url, raw }) => {
    if (url.startsWith(API_PATH) || url.startsWith(FILES_PATH)) raw.destroy();
  });
  await serveWebApp(pages, WEB_FOLDER);
  await pages.listen({ port: server.port, host: '127.0.0.1' });
  return async () => {
    pages.server.closeAllConnections();
    await pages.close();
    await server.start();
  };
}
