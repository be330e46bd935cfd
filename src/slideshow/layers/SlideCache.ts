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

	/** The browser has its room back at once: these are large. */
	invalidateAll(): void {
		for (const image of this.renderedSlides.values()) image.close();
		this.renderedSlides.clear();
	}
}
