/** The page's side of the measurement of how shows begin: with the document of the page, and another one in a frame. */

import { finish } from './bareGpu';
import { ratio } from './rounds';
import { beginShow, type Client, until } from './shownSlide';

export async function measure(other: string): Promise<number> {
	const animated = location.href;
	const plain = animated.replace(/samples\/[^&]+/, `samples/${other}`);
	return ratio(await startsOf(animated), await startsOf(plain));
}

/** Both documents are in frames, and so have the same thread. */
async function startsOf(address: string): Promise<() => Promise<void>> {
	const frame = document.createElement('iframe');
	frame.style.cssText = 'position: fixed; inset: 0; width: 100%; height: 100%; z-index: 10000';
	frame.src = address;
	document.body.append(frame);
	const client = (await until(() => frame.contentWindow)) as unknown as Client;
	await until(() => client.app?.map?.slideShowPresenter);
	return async () => {
		const presenter = await beginShow(client);
		finish((presenter._slideRenderer!._context as { gl: WebGL2RenderingContext }).gl);
		presenter.endPresentation(true);
		// As for the first time.
		presenter._metaPresentation = null;
	};
}
