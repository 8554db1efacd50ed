/*
 * Draws a strip with a picture, a question and one button, and hands a press of that button to its
 * caller. It holds no state and does not navigate by itself, so whoever places it decides what a
 * press leads to.
 */
import type { CSSProperties } from "react";
import { Button } from "../../../design/core/button";
import { ImageAssets } from "../../../design/pictures/image_assets";
import styles from "./home_learning_banner.module.css";

interface HomeLearningBannerProps {
  onPressHomeLearningBanner: () => void;
  /**
   * Set as an inline style. When left out, the style has no background and the one from the
   * stylesheet shows.
   */
  background?: CSSProperties["background"];
}

/** Offers the codes with which students sign in at home. */
export function HomeLearningBanner({ onPressHomeLearningBanner, background }: HomeLearningBannerProps) {
  return (
    <div className={styles.banner} style={{ background }}>
      <img src={ImageAssets.Graphics.home_learning_promo} alt="" width={32} height={32} />
      <strong className={styles.title}>Using Kivora For Home Learning?</strong>
      <Button
        variant="contained"
        size="small"
        testId=":home-learning-banner-button"
        onClick={onPressHomeLearningBanner}
      >
        Get Home Learning Codes
      </Button>
    </div>
  );
}
