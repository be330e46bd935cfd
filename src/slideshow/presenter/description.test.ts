import { expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { RenderManager } from '../../app/tiles/RenderManager';
import type { SlideInfo } from '../../protocol/slides/show';
import { AnimatedElementBitmap } from '../layers/AnimatedElementBitmap';
import { AnimatedElementVector } from '../vector/AnimatedElementVector';
import { SlideShowPresenter } from './SlideShowPresenter';

test('effects change what is drawn, also when slides come in another way than in the last show', () => {
	const presenter = new SlideShowPresenter(createTestMap().map);
	const drawsObjects = vi.spyOn(RenderManager, 'drawsSlidesFromVectors');
	const animations = { nodeName: 'Set', targetElement: '1', attributeName: 'visibility', to: 'visible' };
	const slides = [{ hash: 'a', animations } as SlideInfo];
	const elementWhen = (isDrawn: boolean) => {
		drawsObjects.mockReturnValue(isDrawn);
		presenter._describeSlides({ docWidth: 16, docHeight: 9, slides });
		return presenter
			._metaPresentation!.getMetaSlide('a')!
			.animationsHandler!.getAnimatedElementMap()
			.get('1');
	};
	const drawn = elementWhen(true);
	expect(drawn).toBeInstanceOf(AnimatedElementVector);
	expect(elementWhen(true)).toBe(drawn);
	expect(elementWhen(false)).toBeInstanceOf(AnimatedElementBitmap);
});
