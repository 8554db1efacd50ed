/** What Kivora is used for by those whose mail addresses end in a domain. */
export interface DomainStats {
  domain: string;
  num_classes: number;
  num_teachers: number;
  total_students: number;
  num_parents: number;
  total_items: number;
  num_comments: number;
  num_parent_visits: number;
  /** Seconds. */
  total_audio_sec: number;
  total_video_sec: number;
}

/** GET /api/admin/util/lookup_domain */
export interface DomainRecord {
  domain_stats: DomainStats;
  /** The rest is for Kivora's staff. */
  [section: string]: unknown;
}

/** What goes to GET /api/infographic/generate_domain_infographic */
export interface DomainInfographicRequest extends Omit<DomainStats, "total_audio_sec" | "total_video_sec"> {
  /** Seconds of voices and videos together. */
  total_audio: number;
  title_str?: string;
}

/** GET /api/infographic/generate_domain_infographic and generate_school_infographic */
export interface Infographic {
  /** The picture. */
  download_url: string;
  /** A page that shows it. */
  share_url: string;
}
