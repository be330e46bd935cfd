/** The finished pictures of slides, by their hashes. Who fills it also says what goes. */
export class SlideCache {
	readonly renderedSlides = new Map<string, ImageBitmap>();

	has(slideHash: string): boolean {
		return this.renderedSlides.has(slideHash);
	}

	get(slideHash: string): ImageBitmap | undefined {
		return this.renderedSlides.get(slideHash);
	}

	set(slideHash: string, image: ImageBitmap): void {
		this.renderedSlides.set(slideHash, image);
	}

	invalidate(slideHash: string): void {
		this.renderedSlides.delete(slideHash);
	}

	invalidateAll(): void {
		this.renderedSlides.clear();
	}
}
